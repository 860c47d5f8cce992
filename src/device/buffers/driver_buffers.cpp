#include "device/buffers/driver_buffers.h"

#include <algorithm>
#include <mutex>
#include <optional>
#include <vector>

#include "device/unit/acq_unit.h"
#include "grabix/attributes.h"
#include "platform/memory_block.h"

namespace {

constexpr u32 bufferAlignment = 64;

// Memory of the process, or memory that the kernel driver allocated because the board asks for more than that.
class DriverBuffer {
public:
    DriverBuffer(u32 ownerId, MemoryBlock block)
        : ownerId(ownerId), address(reinterpret_cast<u64>(block.data())), block_(std::move(block))
    {
    }
    DriverBuffer(u32 ownerId, const KernelMemoryDescriptor& kernelMemory)
        : ownerId(ownerId), address(kernelMemory.address), kernelMemory_(kernelMemory)
    {
    }

    void free()
    {
        Status ignored;
        if (kernelMemory_) kernelFreeMemory(&*kernelMemory_, ignored);
        kernelMemory_.reset();
        block_ = MemoryBlock();
    }

    u32 ownerId; // the interface id of the unit, 0 for none
    u64 address;
    bool kept = false; // by its unit, for the next snap or grab

private:
    MemoryBlock block_;
    std::optional<KernelMemoryDescriptor> kernelMemory_;
};

// Nobody waits for a board while holding this lock.
struct BufferMemoryRegistry {
    std::mutex mutex;
    std::vector<DriverBuffer> buffers;

    auto find(u64 address)
    {
        return std::find_if(buffers.begin(), buffers.end(),
                            [address](const DriverBuffer& buffer) { return buffer.address == address; });
    }
};

BufferMemoryRegistry& bufferRegistry()
{
    static BufferMemoryRegistry& registry = *new BufferMemoryRegistry;
    return registry;
}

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

u64 allocateBuffer(u32 size, bool onboard, GrabixAcqUnit* unit, Status& status)
{
    if (status.failed()) return 0;
    if (onboard) return DEVICE_FRAME_ADDRESS;
    const u32 ownerId = unit ? unit->getInterfaceId() : 0;
    const bool below4GB = unit && !unit->board().info().reachesAbove4GB;
    const bool contiguous = unit && unit->tryAttribute<Bool32>(IMG_ATTR_PCIE_CONTIGUOUS_ALLOCATION);
    try {
        std::optional<DriverBuffer> buffer;
        if (below4GB || contiguous) {
            KernelMemoryDescriptor memory;
            kernelAllocateMemory(size, contiguous, below4GB, bufferAlignment, &memory, status);
            if (status.failed()) return 0;
            buffer.emplace(ownerId, memory);
        } else {
            buffer.emplace(ownerId, MemoryBlock(size, bufferAlignment));
        }
        const u64 address = buffer->address;
        BufferMemoryRegistry& registry = bufferRegistry();
        const std::lock_guard lock(registry.mutex);
        registry.buffers.push_back(std::move(*buffer));
        return address;
    } catch (const std::bad_alloc&) {
        status.fail(GRABIX_ERROR_OUT_OF_MEMORY);
        return 0;
    }
}

bool disposeBuffer(u64 address)
{
    if (address == DEVICE_FRAME_ADDRESS) return true;
    std::optional<DriverBuffer> buffer;
    {
        BufferMemoryRegistry& registry = bufferRegistry();
        const std::lock_guard lock(registry.mutex);
        const auto found = registry.find(address);
        if (found == registry.buffers.end()) return false;
        buffer = std::move(*found);
        registry.buffers.erase(found);
    }
    // Only then, since the caller may hold another board.
    if (buffer->kept) forgetKeptBuffer(buffer->ownerId, address);
    buffer->free();
    return true;
}

void freeInterfaceBuffers(u32 interfaceId)
{
    std::vector<DriverBuffer> freed;
    {
        BufferMemoryRegistry& registry = bufferRegistry();
        const std::lock_guard lock(registry.mutex);
        const auto others =
            std::stable_partition(registry.buffers.begin(), registry.buffers.end(),
                                  [interfaceId](const DriverBuffer& buffer) { return buffer.ownerId != interfaceId; });
        std::move(others, registry.buffers.end(), std::back_inserter(freed));
        registry.buffers.erase(others, registry.buffers.end());
    }
    for (DriverBuffer& buffer : freed) buffer.free();
}

void noteKeptBuffer(u64 address)
{
    BufferMemoryRegistry& registry = bufferRegistry();
    const std::lock_guard lock(registry.mutex);
    if (const auto found = registry.find(address); found != registry.buffers.end()) found->kept = true;
}

u64 ensureSnapGrabBuffer(u32 size, KeptBuffer which, GrabixAcqUnit& unit, Status& status)
{
    const KeptBufferAttributes ids = keptBufferAttributes(which);
    const u32 keptSize = unit.getAttributeU32(ids.size, status);
    const u64 kept = unit.getAttributeU64(ids.address, status);
    if (status.failed()) return 0;
    if (keptSize >= size) return kept;
    const u64 replacement = allocateBuffer(size, false, &unit, status);
    if (status.failed()) return 0;
    disposeBuffer(kept);
    unit.setAttributeU32(ids.size, size, status);
    unit.setAttributeU64(ids.address, replacement, status);
    return replacement;
}
