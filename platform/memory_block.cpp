#include "platform/memory_block.h"

#include <algorithm>
#include <cstdlib>
#include <map>
#include <mutex>
#include <new>
#include <utility>

namespace {

struct Block {
    void* data;
    u64 size;
    bool lent;
    u32 uses = 1; // the owner's, and one for each pin
};

struct BlockTable {
    std::mutex mutex;
    std::map<u32, Block> blocks;
    std::map<u64, u32> byAddress; // blocks that the library owns
    u32 last = 0;

    u32 add(Block block)
    {
        const std::lock_guard lock(mutex);
        do ++last;
        while (last == 0 || blocks.count(last));
        const auto added = blocks.emplace_hint(blocks.end(), last, block);
        try {
            if (!block.lent) byAddress.emplace(reinterpret_cast<u64>(block.data), last);
        } catch (const std::bad_alloc&) {
            blocks.erase(added);
            throw;
        }
        return last;
    }

    PinnedMemory pin(std::map<u32, Block>::iterator found)
    {
        ++found->second.uses;
        return {found->first, found->second.data, found->second.size};
    }

    void drop(u32 reference)
    {
        void* memory = nullptr;
        {
            const std::lock_guard lock(mutex);
            const auto found = blocks.find(reference);
            if (found == blocks.end() || --found->second.uses > 0) return;
            if (!found->second.lent) {
                memory = found->second.data;
                byAddress.erase(reinterpret_cast<u64>(memory));
            }
            blocks.erase(found);
        }
        std::free(memory);
    }
};

BlockTable& blockTable()
{
    static BlockTable& table = *new BlockTable;
    return table;
}

} // namespace

MemoryBlock::MemoryBlock(u64 size, u64 alignment)
{
    if (size > SIZE_MAX - alignment) throw std::bad_alloc();
    const u64 units = std::max<u64>((size + alignment - 1) / alignment, 1); // even an empty block has an address
    data_ = std::aligned_alloc(alignment, units * alignment);
    if (!data_) throw std::bad_alloc();
    try {
        reference_ = blockTable().add({data_, size, false});
    } catch (...) {
        std::free(data_);
        throw;
    }
}

MemoryBlock MemoryBlock::lend(void* memory, u64 size)
{
    MemoryBlock block;
    block.reference_ = blockTable().add({memory, size, true});
    block.data_ = memory;
    return block;
}

MemoryBlock::~MemoryBlock()
{
    if (reference_) blockTable().drop(reference_);
}

MemoryBlock::MemoryBlock(MemoryBlock&& other) noexcept
    : reference_(std::exchange(other.reference_, 0)), data_(std::exchange(other.data_, nullptr))
{
}

MemoryBlock& MemoryBlock::operator=(MemoryBlock&& other) noexcept
{
    std::swap(reference_, other.reference_);
    std::swap(data_, other.data_);
    return *this;
}

PinnedMemory pinMemoryBlock(u32 reference)
{
    BlockTable& table = blockTable();
    const std::lock_guard lock(table.mutex);
    const auto found = table.blocks.find(reference);
    return found == table.blocks.end() ? PinnedMemory{} : table.pin(found);
}

PinnedMemory pinMemoryAround(u64 address)
{
    BlockTable& table = blockTable();
    const std::lock_guard lock(table.mutex);
    auto next = table.byAddress.upper_bound(address);
    if (next == table.byAddress.begin()) return {};
    const auto found = table.blocks.find((--next)->second);
    return address - next->first < found->second.size ? table.pin(found) : PinnedMemory{};
}

void unpinMemoryBlock(u32 reference)
{
    blockTable().drop(reference);
}
