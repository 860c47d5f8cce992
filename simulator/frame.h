// The frames of one acquisition as they stand in memory: the part of the picture that the setup's regions pick, each
// tap read in its own direction. Drawn once; then a frame is a copy, and the few pixels that hold its number.
#pragma once

#include <array>
#include <compare>
#include <cstddef>
#include <optional>
#include <vector>

#include "protocol/records.h"
#include "simulator/picture.h"
#include "simulator/pixel_path.h"

namespace simulator {

// What a camera sees of the chart: its size, which of its lines, and in what light.
struct View {
    u32 width, height;
    u32 firstLine = 0, lineStep = 1;
    u8 darkest = 0, brightest = 255;

    u32 dim(u32 rgb) const;
    bool operator==(const View&) const = default;
};

// What becomes of each grey, for changes that must show without a new drawing.
using Levels = std::array<u8, 256>;

class Frame {
public:
    Frame(const AcquisitionSetupRecord& setup, const View& view,
          const PixelPath& path); // throws std::bad_alloc above 4 GB

    bool isFor(const AcquisitionSetupRecord& setup, const View& view, const PixelPath& path) const;
    u32 lines() const { return lines_; }

    // From the first byte to the last of so many lines in memory.
    u64 extent(u32 lines) const { return lines ? (lines - 1) * pitch_ + lineBytes_ : 0; }

    // Writes so many lines, and never a byte beyond the size. The levels are for pixels of one byte, and leave the
    // number alone.
    void write(std::byte* to, u64 size, u32 lines, u32 number, const std::optional<Levels>& levels = {}) const;

private:
    struct Scan;
    static std::vector<Scan> scansOf(const TapConfiguration& taps);
    void draw(const Scan& scan, u32 row, const Picture& picture);

    const AcquisitionSetupRecord setup_;
    const View view_;
    const PixelPath path_;
    const PixelFormat format_;
    const u32 pixelBytes_;
    u32 lines_ = 0;
    u64 lineBytes_ = 0, pitch_ = 0;
    std::vector<std::byte> pixels_;
    struct Changing {
        u32 line, byte, cell, tap;
        auto operator<=>(const Changing&) const = default;
    };
    std::vector<Changing> changing_; // in order
    u32 changingTaps_ = 0;
};

} // namespace simulator
