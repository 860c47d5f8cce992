// What the managers of unit attributes share when they ask the unit for more than its other attributes.
#pragma once

#include "attributes/managers.h"
#include "device/unit/acq_unit.h"

// For a manager that works a value out on every read, and for one that passes on to the hardware.
template <class T>
using UnitManager = ManagerDefaults<T, GrabixAcqUnit>;
