// The taps through which a camera delivers its image: how many are in use, how they are laid out, and on which data
// lanes of the camera's cable each of them travels. A set of data lanes has a bit for each of the eight.
#pragma once

#include "registry/managers/pixel_format_managers.h"

struct NumTaps : UnitManager<u32> {
    EqualToListElement allowed;

    explicit NumTaps(EqualToListElement allowed) : allowed(std::move(allowed)) {}
    u32 getValue(GrabixAcqUnit& unit, bool, Status&) const;
    void prepareForAcquisition(GrabixAcqUnit& unit, Status& status) const;
};

// The unit's tap layout. After a write that failed the unit goes on with the layout it had, but won't acquire until
// another one is written.
struct TapDemystifyType : StoredUntilCommitted<u32> {
    Status applied;

    explicit TapDemystifyType(u32 layout) { value = layout; }
    void attach(GrabixAcqUnit& unit) { unit.recreateTapObject(value, applied); }
    void setValue(GrabixAcqUnit& unit, const u32& layout, bool running, Status& status);
    void prepareForAcquisition(GrabixAcqUnit&, Status& status) const { status.merge(applied); }
};

struct ColorTapDatalane : UnitManager<u32> {
    u32 getValue(GrabixAcqUnit& unit, bool, Status& status) const;
};

struct MonoTapDatalane : UnitManager<u32> {
    u32 tap;

    explicit MonoTapDatalane(u32 tap) : tap(tap) {}
    u32 getValue(GrabixAcqUnit& unit, bool, Status& status) const;
};

// Whether the board brings the third data lane onto the second, as it does for two taps.
struct TapMux : UnitManager<Bool32> {
    Bool32 getValue(GrabixAcqUnit& unit, bool, Status& status) const;
};

// A camera may spread its taps over several time slots. The hardware limits the taps in each.
struct ThirdGenNumCameraTaps {
    using Owner = GrabixAcqUnit;
    EqualToListElement perTimeSlot;
    ThirdGenCheckCapabilities all;

    ThirdGenNumCameraTaps(EqualToListElement perTimeSlot, ThirdGenCheckCapabilities all)
        : perTimeSlot(std::move(perTimeSlot)), all(all)
    {
    }
    void check(GrabixAcqUnit& unit, u32 taps, Status& status) const;
};
