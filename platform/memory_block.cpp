#include "platform/memory_block.h"

#include <algorithm>
#include <cstdlib>
#include <map>
#include <mutex>
#include <new>
#include <utility>

#include "platform/pages.h"

namespace {

struct Block {
    void* data;
    u64 size;
    void (*free)(void*); // nullptr if the memory belongs to the caller
    u32 uses = 1;        // one for the MemoryBlock, and one for each pin
};

struct BlockTable {
    std::mutex mutex;
    std::map<u32, Block> blocks;
    std::map<u64, u32> byAddress; // only blocks that the library has allocated
    u32 last = 0;

    u32 add(Block block)
    {
        const std::lock_guard lock(mutex);
        do ++last;
        while (last == 0 || blocks.count(last));
        const auto added = blocks.emplace_hint(blocks.end(), last, block);
        try {
            if (block.free) byAddress.emplace(reinterpret_cast<u64>(block.data), last);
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
        Block block;
        {
            const std::lock_guard lock(mutex);
            const auto found = blocks.find(reference);
            if (found == blocks.end() || --found->second.uses > 0) return;
            block = found->second;
            if (block.free) byAddress.erase(reinterpret_cast<u64>(block.data));
            blocks.erase(found);
        }
        if (block.free) block.free(block.data);
    }
};

BlockTable& blockTable()
{
    static BlockTable& table = *new BlockTable;
    return table;
}

} // namespace

MemoryBlock::MemoryBlock(u64 size) : MemoryBlock(std::malloc(std::max<u64>(size, 1)), size, std::free) {}

MemoryBlock MemoryBlock::onPages(u64 size)
{
    return {allocatePages(size), size, freePages};
}

MemoryBlock::MemoryBlock(void* memory, u64 size, void (*free)(void*)) : data_(memory)
{
    if (free && !data_) throw std::bad_alloc();
    try {
        reference_ = blockTable().add({data_, size, free});
    } catch (...) {
        if (free) free(data_);
        throw;
    }
}

MemoryBlock MemoryBlock::wrap(void* memory, u64 size)
{
    return {memory, size, nullptr};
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
