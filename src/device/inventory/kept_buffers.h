// The buffers that a unit keeps from one snap or grab to the next. Two of its attributes name each.
#pragma once

#include "device/buffers/driver_buffers.h"

class GrabixAcqUnit;

enum class KeptBuffer { snap, grab };

// The kept buffer, replaced when it is too small.
struct SnapGrabBuffer {
    u64 address = 0;
    DriverBufferRef memory; // stays as long as this lives; none for memory that the application has named
};
SnapGrabBuffer ensureSnapGrabBuffer(u32 size, KeptBuffer which, GrabixAcqUnit& unit, Status& status);
