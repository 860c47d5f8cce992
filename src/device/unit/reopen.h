// Changes that only an open unit can take, made in any state.
#pragma once

#include <functional>

#include "runtime/status.h"

class GrabixAcqUnit;

// Brings the unit down to Open, makes the change, and brings the unit back to the state that it had. The way back is
// tried after an error too, and the unit keeps its buffer list however far it gets.
void withUnitReopened(GrabixAcqUnit& unit, Status& status, const std::function<void()>& change);

// The same, but the unit ends in CameraInitialized, without the list that it had been configured with.
void withCameraInitializedAgain(GrabixAcqUnit& unit, Status& status, const std::function<void()>& change);
