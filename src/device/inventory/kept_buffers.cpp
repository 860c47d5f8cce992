#include "device/inventory/kept_buffers.h"

#include "device/unit/acq_unit.h"
#include "grabix/attributes.h"

namespace {

struct KeptBufferAttributes {
    u32 address, size;
};

constexpr KeptBufferAttributes keptBufferAttributes(KeptBuffer which)
{
    return which == KeptBuffer::snap ? KeptBufferAttributes{IMG_ATTR_SNAP_BUFFER, IMG_ATTR_SNAP_BUFFER_SIZE}
                                     : KeptBufferAttributes{IMG_ATTR_GRAB_BUFFER, IMG_ATTR_GRAB_BUFFER_SIZE};
}

} // namespace

SnapGrabBuffer ensureSnapGrabBuffer(u32 size, KeptBuffer which, GrabixAcqUnit& unit, Status& status)
{
    const KeptBufferAttributes ids = keptBufferAttributes(which);
    const u64 address = unit.getAttributeU64(ids.address, status);
    const SnapGrabBuffer kept{address, findDriverBuffer(address)};
    const u32 keptSize = unit.getAttributeU32(ids.size, status); // 0 if it was disposed of before it was found
    if (status.failed()) return {};
    // Applications can write both attributes, so the size counts only as far as there can be such memory.
    const bool exists = size == 0 || (kept.memory ? kept.memory->contains(address, size) : address != 0);
    if (keptSize >= size && exists) return kept;
    const u64 replacement = allocateBuffer(size, unit.bufferOwner(), status);
    if (status.failed()) return {};
    disposeBuffer(unit.getAttributeU64(ids.address, status));
    unit.setAttributeU32(ids.size, size, status);
    unit.setAttributeU64(ids.address, replacement, status);
    return {replacement, findDriverBuffer(replacement)};
}
