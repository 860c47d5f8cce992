// May a unit's attribute be read or written in the unit's present state? The answer depends on the state and on the
// attribute's mask of states alone.
#pragma once

#include "attributes/execution_state.h"

struct ReadAccess {
    bool running; // the unit's configuration is in force
    i32 refusal;  // 0 when the read is allowed
};
ReadAccess decideRead(ExecutionState state, u32 readStates);

struct WriteAccess {
    bool running;
    bool dropFirst;      // bring the unit back to CameraInitialized, and decide again there
    bool dropAfterwards; // so that the next configure applies the value
    i32 refusal;
};
// Not for a write in Stopped that is allowed while acquiring: that is first tried as if the unit ran.
WriteAccess decideWrite(ExecutionState state, u32 writeStates);
