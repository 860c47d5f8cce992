#include "device/inventory/kept_buffers.h"

#include "attributes/attribute.h"
#include "device/buffers/driver_buffers.h"
#include "device/inventory/board_reference.h"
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

// A unit must not snap into a buffer that is gone.
void forgetKeptBuffer(u32 ownerId, u64 address)
{
    const BoardReference owner = GrabixBoard::find(ownerId);
    if (!owner) return;
    for (const KeptBuffer which : {KeptBuffer::snap, KeptBuffer::grab}) {
        const KeptBufferAttributes ids = keptBufferAttributes(which);
        if (owner.unit().tryAttribute<u64>(ids.address) != address) continue;
        Status ignored;
        owner.unit().setAttributeU64(ids.address, 0, ignored);
        owner.unit().setAttributeU32(ids.size, 0, ignored);
        return;
    }
}

} // namespace

void noteKeptBuffer(u64 address)
{
    watchBuffer(address, forgetKeptBuffer);
}

std::shared_ptr<void> ensureSnapGrabBuffer(u32 size, KeptBuffer which, GrabixAcqUnit& unit, Status& status)
{
    const KeptBufferAttributes ids = keptBufferAttributes(which);
    const u32 keptSize = unit.getAttributeU32(ids.size, status);
    const u64 kept = unit.getAttributeU64(ids.address, status);
    if (status.failed()) return nullptr;
    if (keptSize >= size) return holdBuffer(kept);
    const u64 replacement = allocateBuffer(size, unit.bufferOwner(), status);
    if (status.failed()) return nullptr;
    disposeBuffer(kept);
    unit.setAttributeU32(ids.size, size, status);
    unit.setAttributeU64(ids.address, replacement, status);
    return holdBuffer(replacement);
}
