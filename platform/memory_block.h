// Memory that a number names, so that the kernel driver can reach it: the library's own, or lent by its owner.
#pragma once

#include "platform/types.h"

class MemoryBlock {
public:
    MemoryBlock() = default;
    explicit MemoryBlock(u64 size); // throws std::bad_alloc, as all of these
    static MemoryBlock onPages(u64 size);
    static MemoryBlock lend(void* memory, u64 size); // the caller keeps the memory until the block is gone
    ~MemoryBlock();
    MemoryBlock(MemoryBlock&& other) noexcept;
    MemoryBlock& operator=(MemoryBlock&& other) noexcept;

    u32 reference() const { return reference_; } // 0 for none
    void* data() const { return data_; }

private:
    MemoryBlock(void* memory, u64 size, void (*free)(void*));

    u32 reference_ = 0;
    void* data_ = nullptr;
};

// What the kernel driver calls. A pinned block outlives its owner until it is unpinned.
struct PinnedMemory {
    u32 reference = 0;
    void* data = nullptr;
    u64 size = 0;
};
PinnedMemory pinMemoryBlock(u32 reference); // nothing for a number that names no block
PinnedMemory pinMemoryAround(u64 address);  // the block that holds the address
void unpinMemoryBlock(u32 reference);
