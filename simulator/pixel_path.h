// What a board does to a pixel between the camera and its memory: the video decoder's choice of colors, the lookup
// tables or thresholds, and which lines of an interlaced picture it takes. Each request tells its part.
#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "protocol/front_end_records.h"
#include "protocol/records.h"
#include "simulator/picture.h"

namespace simulator {

class PixelPath {
public:
    // The first of a setup: it takes back what the others have said.
    void commit(u32 typeCode, const AcquisitionSetupRecord& setup, const FrontEndBlock& frontEnd);
    void programDecoder(u32 registers);
    void programColorPath(const ColorPathRecord& record) { convertsToHSL_ = record.convertsToHSL; }
    void programWindow(const AcquisitionWindowBlock& window);

    std::optional<u32> field() const { return field_; } // the first of its lines, where an image is one field
    bool tellsTapsApart() const { return kind_ == Kind::dataLines; }

    // The pixel in memory for a color that the camera sees, from a tap with these data lanes.
    u64 pixel(u32 rgb, const PixelFormat& format, u32 lanes) const;

    bool operator==(const PixelPath&) const = default;

private:
    enum class Kind { plain, inverse, binary, inverseBinary, eightBits, tenBits, dataLines, decoder };
    using Table = std::vector<u8>;

    void takeCurve(u32 type, u32 low, u32 high);
    u64 throughCurve(u64 pixel, const PixelFormat& format) const;
    u64 throughDataLines(u64 pixel, u32 lanes) const;
    u32 throughDecoder(u32 rgb) const;
    u16 wideEntry(u64 index) const;

    Kind kind_ = Kind::plain;
    std::shared_ptr<const Table> table_; // the same object as long as it holds the same
    u32 low_ = 0, high_ = 0;
    bool inColor_ = true, convertsToHSL_ = false, sendsRedFirst_ = false;
    std::optional<u32> field_;
};

} // namespace simulator
