// Image buffers that the library allocates for applications, each remembered with the unit that it was made for.
#pragma once

#include "platform/types.h"
#include "runtime/status.h"

class GrabixAcqUnit;

// An address, DEVICE_FRAME_ADDRESS for one in the board's own memory, or 0 on failure. The caller holds the unit's
// board.
u64 allocateBuffer(u32 size, bool onboard, GrabixAcqUnit* unit, Status& status);

// False for an address that isn't such a buffer. A unit that kept it for its snaps or grabs forgets it.
bool disposeBuffer(u64 address);

// All that were made for the unit with that interface id.
void freeInterfaceBuffers(u32 interfaceId);

enum class KeptBuffer { snap, grab };

// The attributes of a unit name the buffer from now on, so they must forget it when it goes.
void noteKeptBuffer(u64 address);

// The buffer that the unit keeps from call to call, replaced when it is too small.
u64 ensureSnapGrabBuffer(u32 size, KeptBuffer which, GrabixAcqUnit& unit, Status& status);
