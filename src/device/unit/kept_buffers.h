// The buffers that a unit keeps from one snap or grab to the next. Two of its attributes name each.
#pragma once

#include <array>

#include "device/buffers/driver_buffers.h"

class AttributeOwner;
class GrabixAcqUnit;

enum class KeptBuffer { snap, grab };

// The attributes go when a unit is closed, but not the images: whoever opens it again names their buffers anew.
using KeptBuffers = std::array<DriverBufferRef, 2>;
KeptBuffers findKeptBuffers(const AttributeOwner& unit);
void nameKeptBuffers(AttributeOwner& unit, const KeptBuffers& buffers, Status& status);

// The kept buffer, replaced when it is too small.
struct SnapGrabBuffer {
    u64 address = 0;
    DriverBufferRef memory; // stays as long as this lives; none for memory that the application has named
    u64 former = 0;         // whose place it took: to be disposed of when this one has an image, and not before
};
SnapGrabBuffer ensureSnapGrabBuffer(u32 size, KeptBuffer which, GrabixAcqUnit& unit, Status& status);
