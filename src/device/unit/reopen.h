// Changes of settings that only an open unit can take, made in any state. A change that fails, also on the way back up,
// gives the unit its former settings back: it never acquires with some that nobody asked for.
#pragma once

#include <functional>

#include "runtime/status.h"

class GrabixAcqUnit;

// Brings the unit down to Open, makes the change, and brings the unit back to the state that it had. It keeps its
// buffer list however far it gets.
void withUnitReopened(GrabixAcqUnit& unit, Status& status, const std::function<void()>& change);

// The same, but the unit ends in CameraInitialized, without the list that it had been configured with. `undo` takes
// back what the change does beside the unit's settings.
void withCameraInitializedAgain(GrabixAcqUnit& unit, Status& status, const std::function<void()>& change,
                                const std::function<void()>& undo = {});
