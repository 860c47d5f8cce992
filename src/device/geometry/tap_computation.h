// Works out where the parts of an image go that several taps deliver. It knows a unit only by what its attributes
// said when they were read, so a search may try thousands of regions.
#pragma once

#include <functional>

#include "device/geometry/tap_layouts.h"
#include "protocol/records.h"
#include "runtime/status.h"

struct TapAttributes {
    Rect image;
    Rect sync; // the frame of one tap
    std::array<TapEntry, 8> taps{};
    u32 bytesPerPixel = 1;
    u32 bitsPerPixel = 8;
    bool interlaced = false;
    bool fieldMode = false; // an image holds two fields, and windows count the lines of one
    bool linescan = false;
    bool invert = false;
    bool cutsRegions = false; // regions are cut to what lies in the window

    // In bytes, as the board's counters and its transfers need them.
    u32 transferAlignment = 1;
    u32 counterWidthAlignment = 1;
    u32 counterLeftAlignment = 1;
    u32 minCounterWidth = 0;
};

// Everything that regions of one acquisition window, at one scale, have in common is checked once. Windows are in the
// user's coordinates, regions relative to them and in scaled pixels.
class TapComputation {
public:
    struct Request {
        Rect window;
        u32 horizontalScale = 1, verticalScale = 1;
    };
    using Coerce = std::function<Rect(const Rect& window)>; // the nearest window that the hardware can cut

    TapComputation(TapLayout layout, const TapAttributes& attributes, const Request& request, Coerce coerce,
                   Status& status);

    // Returns the region as it will be acquired; all zero when the taps can't deliver it.
    Rect compute(const Rect& roi, TapConfiguration& result, Status& status) const;

    // The region itself or the nearest one that can be had, larger or smaller; all zero, with the last reason, when
    // there is none.
    Rect fit(const Rect& roi, bool larger, bool offsetsFirst, Status& status) const;
    // Tries the other direction too, and at last the whole window.
    Rect fitCompatible(const Rect& roi, bool larger, bool offsetsFirst, Status& status) const;

private:
    void checkNumbers(Status& status) const;
    void checkTaps(Status& status);
    void checkLayout(Status& status);
    Rect blockOfTap(u32 tap) const;
    void checkArrangement(Status& status) const;
    void applyScale(Status& status);
    void dropTaps(u32 interleave, u32& scale);

    static Rect placeROI(const Rect& roi, bool cut, TapConfiguration& result, Status& status);
    void clipROIToTaps(TapConfiguration& result, Status& status) const;
    void computeTapOffsets(TapConfiguration& result, Status& status) const;
    void computeWindow(TapConfiguration& result, Status& status) const;
    Rect alignWindow(const Rect& window, const TapConfiguration& result) const;
    Rect searchFit(const Rect& roi, bool larger, bool offsetsFirst, Status& status) const;

    const TapLayout layout_;
    const TapAttributes attributes_;
    const Request request_;
    const Coerce coerce_;
    TapGrid grid_{};
    TapConfiguration common_; // as far as it doesn't depend on the region
};

u32 countRegions(const TapConfiguration& taps);

// Bytes that the hardware delivers for each line of its window.
u64 lineBytes(const TapConfiguration& taps);

// Whether the data must be put in order on its way to a buffer with rows of these sizes.
bool mustRearrange(const TapConfiguration& taps, u32 roiWidth, u32 rowPixels, u32 rowBytes);
