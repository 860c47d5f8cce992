#include "device/buffers/driver_buffers.h"

#include <algorithm>
#include <mutex>
#include <optional>
#include <vector>

#include "platform/memory_block.h"
#include "runtime/kernel_channel.h"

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

    ~DriverBuffer()
    {
        Status ignored;
        if (kernelMemory_) kernelFreeMemory(&*kernelMemory_, ignored);
    }
    DriverBuffer(const DriverBuffer&) = delete;

    u32 ownerId; // the interface id of the unit, 0 for none
    u64 address;
    ForgetBuffer forget = nullptr;

private:
    MemoryBlock block_;
    std::optional<KernelMemoryDescriptor> kernelMemory_;
};

// Nobody waits for a board while holding this lock.
struct BufferMemoryRegistry {
    std::mutex mutex;
    std::vector<std::shared_ptr<DriverBuffer>> buffers;

    auto find(u64 address)
    {
        return std::find_if(buffers.begin(), buffers.end(),
                            [address](const auto& buffer) { return buffer->address == address; });
    }
};

BufferMemoryRegistry& bufferRegistry()
{
    static BufferMemoryRegistry& registry = *new BufferMemoryRegistry;
    return registry;
}

} // namespace

u64 allocateBuffer(u32 size, const BufferOwner& owner, Status& status)
{
    if (status.failed()) return 0;
    const auto [ownerId, below4GB, contiguous] = owner;
    try {
        std::shared_ptr<DriverBuffer> buffer;
        if (below4GB || contiguous) {
            KernelMemoryDescriptor memory;
            kernelAllocateMemory(size, contiguous, below4GB, bufferAlignment, &memory, status);
            if (status.failed()) return 0;
            buffer = std::make_shared<DriverBuffer>(ownerId, memory);
        } else {
            buffer = std::make_shared<DriverBuffer>(ownerId, MemoryBlock(size, bufferAlignment));
        }
        const u64 address = buffer->address;
        BufferMemoryRegistry& registry = bufferRegistry();
        const std::lock_guard lock(registry.mutex);
        registry.buffers.push_back(std::move(buffer));
        return address;
    } catch (const std::bad_alloc&) {
        status.fail(GRABIX_ERROR_OUT_OF_MEMORY);
        return 0;
    }
}

bool disposeBuffer(u64 address)
{
    if (address == DEVICE_FRAME_ADDRESS) return true;
    std::shared_ptr<DriverBuffer> buffer;
    {
        BufferMemoryRegistry& registry = bufferRegistry();
        const std::lock_guard lock(registry.mutex);
        const auto found = registry.find(address);
        if (found == registry.buffers.end()) return false;
        buffer = std::move(*found);
        registry.buffers.erase(found);
    }
    // Only then, since the caller may hold another board.
    if (buffer->forget) buffer->forget(buffer->ownerId, address);
    return true;
}

void freeInterfaceBuffers(u32 interfaceId)
{
    std::vector<std::shared_ptr<DriverBuffer>> freed; // outlives the lock
    BufferMemoryRegistry& registry = bufferRegistry();
    const std::lock_guard lock(registry.mutex);
    const auto others =
        std::stable_partition(registry.buffers.begin(), registry.buffers.end(),
                              [interfaceId](const auto& buffer) { return buffer->ownerId != interfaceId; });
    std::move(others, registry.buffers.end(), std::back_inserter(freed));
    registry.buffers.erase(others, registry.buffers.end());
}

void watchBuffer(u64 address, ForgetBuffer forget)
{
    BufferMemoryRegistry& registry = bufferRegistry();
    const std::lock_guard lock(registry.mutex);
    if (const auto found = registry.find(address); found != registry.buffers.end()) (*found)->forget = forget;
}

std::shared_ptr<void> holdBuffer(u64 address)
{
    BufferMemoryRegistry& registry = bufferRegistry();
    const std::lock_guard lock(registry.mutex);
    // Most often it is the latest.
    const auto found = std::find_if(registry.buffers.rbegin(), registry.buffers.rend(),
                                    [address](const auto& buffer) { return buffer->address == address; });
    return {found == registry.buffers.rend() ? nullptr : *found, reinterpret_cast<void*>(address)};
}
