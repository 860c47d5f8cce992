// What stands between the camera and the pixels of a unit: its video inputs, whether they carry a signal, and the data
// lines of a digital camera.
#pragma once

#include "registry/managers/unit_manager.h"

struct DetectAnalogVideo : ManagerDefaults<Bool32> {
    bool separateSyncIsNone; // locked to separate sync signals, the unit reports no video

    explicit DetectAnalogVideo(bool separateSyncIsNone) : separateSyncIsNone(separateSyncIsNone) {}
    Bool32 getValue(AttributeOwner& owner, bool, Status& status) const;
};

// The video input. Each of the four has a camera file of its own; a change to an input with another file loads that.
struct Channel : UnitManager<u32> {
    u32 channel = 0;

    u32 getValue(GrabixAcqUnit&, bool, Status&) const { return channel; }
    void setValue(GrabixAcqUnit& unit, const u32& wanted, bool, Status& status);
};

// Which data line of the camera carries each bit of a pixel: its own, unless lines may be exchanged within groups.
template <u32 groupSize>
struct LineMap : StoredUntilCommitted<LinesVector> {
    LineMap()
    {
        for (u32 bit = 0; bit < value.size(); ++bit) value[bit] = bit;
    }
    void prepareForAcquisition(GrabixAcqUnit&, Status& status) const
    {
        for (u32 bit = 0; bit < value.size(); ++bit)
            if (value[bit] / groupSize != bit / groupSize) status.fail(GRABIX_ERROR_BAD_DATA_LINES);
    }
};
using LineMapUnmappable = LineMap<1>;
using LineMap16BitChips = LineMap<16>;

// Line valid arrives on one of two enable lines; its polarity is that line's.
struct HighTrueLVALGroup1Digital : ManagerDefaults<Bool32> {
    Bool32 getValue(AttributeOwner& owner, bool, Status& status) const;
};

// ---- Validators ---------------------------------------------------------------------------------------------------

// The ML6431 locks to lines within 6 percent of the reference, and not beyond its own limits.
struct MicrolinearSamplesPerLine {
    using Owner = AttributeOwner;
    void check(AttributeOwner& owner, u32 samples, Status& status) const;
};

struct ValidLockModePudex : EqualToListElement {
    explicit ValidLockModePudex(i32 error);
};
