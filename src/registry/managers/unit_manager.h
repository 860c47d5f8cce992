// What the managers of unit attributes share when they ask the unit for more than its other attributes.
#pragma once

#include <utility>

#include "attributes/managers.h"
#include "device/thirdgen/acq_unit_third_gen.h"

// Stores the new value, takes the step that puts it in force, and puts the old value back if the status then holds an
// error.
template <class T, class Step>
void storeIfAccepted(T& stored, const T& value, Status& status, Step step)
{
    const T old = std::exchange(stored, value);
    step();
    if (status.failed()) stored = old;
}

// For a manager that works a value out on every read, and for one that passes on to the hardware.
template <class T>
using UnitManager = ManagerDefaults<T, GrabixAcqUnit>;

// A number that the unit itself knows.
template <u32 (GrabixAcqUnit::*ask)(Status&)>
struct UnitAnswer : UnitManager<u32> {
    u32 getValue(GrabixAcqUnit& unit, bool, Status& status) const { return (unit.*ask)(status); }
};

// For a unit that has the attributes of the third generation.
inline GrabixAcqUnitThirdGen& thirdGenOf(GrabixAcqUnit& unit)
{
    return dynamic_cast<GrabixAcqUnitThirdGen&>(unit);
}

template <u32 (GrabixAcqUnitThirdGen::*ask)(Status&)>
struct ThirdGenAnswer : UnitManager<u32> {
    u32 getValue(GrabixAcqUnit& unit, bool, Status& status) const { return (thirdGenOf(unit).*ask)(status); }
};

// Keeps a value. While the configuration is in force a write is accepted and changes nothing.
template <class T>
struct StoredUntilCommitted : UnitManager<T> {
    T value{};

    T getValue(GrabixAcqUnit&, bool, Status&) const { return value; }
    void setValue(GrabixAcqUnit&, const T& newValue, bool running, Status&)
    {
        if (!running) value = newValue;
    }
};
