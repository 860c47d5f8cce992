#include "simulator/memory.h"

#include <algorithm>
#include <map>
#include <mutex>

#include "platform/pages.h"

namespace simulator {

namespace {

KernelHost connectedHost;

struct Allocations {
    std::mutex lock;
    std::map<u64, Memory> byAddress;
};

Allocations& allocations()
{
    static Allocations& all = *new Allocations;
    return all;
}

Memory toMemory(const PinnedMemory& pinned)
{
    if (pinned.reference == 0) return {};
    const auto unpin = [reference = pinned.reference](const void*) { host().unpinMemoryBlock(reference); };
    return {static_cast<std::byte*>(pinned.data), pinned.size, {pinned.data, unpin}};
}

Memory startingAt(Memory memory, u64 address)
{
    const u64 before = address - reinterpret_cast<u64>(memory.data);
    if (!memory || before >= memory.size) return {};
    memory.data += before;
    memory.size -= before;
    return memory;
}

} // namespace

const KernelHost& host()
{
    return connectedHost;
}

void setHost(const KernelHost& host)
{
    connectedHost = host;
}

Memory memoryBlock(u32 reference)
{
    return toMemory(host().pinMemoryBlock(reference));
}

Memory memoryFrom(u64 address)
{
    {
        Allocations& all = allocations();
        const std::lock_guard lock(all.lock);
        const auto after = all.byAddress.upper_bound(address);
        if (after != all.byAddress.begin())
            if (Memory memory = startingAt(std::prev(after)->second, address)) return memory;
    }
    return startingAt(toMemory(host().pinMemoryAround(address)), address);
}

// The requested alignment can be ignored, because no board needs more than the alignment of a page.
void allocateMemory(u32 size, void (*free)(void*), KernelMemoryDescriptor& descriptor)
{
    const std::shared_ptr<void> owner(allocatePages(size), free);
    const u64 address = reinterpret_cast<u64>(owner.get());
    Allocations& all = allocations();
    const std::lock_guard lock(all.lock);
    all.byAddress[address] = {static_cast<std::byte*>(owner.get()), size, owner};
    descriptor.size = size;
    descriptor.address = address;
}

void freeMemory(u64 address)
{
    Memory freed; // declared before the lock, so that the memory is freed after unlocking
    Allocations& all = allocations();
    const std::lock_guard lock(all.lock);
    if (const auto found = all.byAddress.find(address); found != all.byAddress.end()) {
        freed = std::move(found->second);
        all.byAddress.erase(found);
    }
}

} // namespace simulator
