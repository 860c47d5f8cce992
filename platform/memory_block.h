// Memory that the kernel driver can access, by a number or an address. Either the library has allocated this memory, or
// a caller provides it.
#pragma once

#include "platform/types.h"

class MemoryBlock {
public:
    MemoryBlock() = default;
    explicit MemoryBlock(u64 size);       // this and the next two functions throw std::bad_alloc
    static MemoryBlock onPages(u64 size); // on pages of its own (see pages.h)
    // Uses the caller's memory, which must stay valid until the block is destroyed.
    static MemoryBlock wrap(void* memory, u64 size);
    ~MemoryBlock();
    MemoryBlock(MemoryBlock&& other) noexcept;
    MemoryBlock& operator=(MemoryBlock&& other) noexcept;

    u32 reference() const { return reference_; } // 0 if this object has no memory
    void* data() const { return data_; }

private:
    MemoryBlock(void* memory, u64 size, void (*free)(void*));

    u32 reference_ = 0;
    void* data_ = nullptr;
};

// The kernel driver calls these functions. Memory that the library has allocated isn't freed while it is pinned, even
// if its MemoryBlock is destroyed. Memory of a caller isn't protected in this way.
struct PinnedMemory {
    u32 reference = 0;
    void* data = nullptr;
    u64 size = 0;
};
PinnedMemory pinMemoryBlock(u32 reference); // returns an empty record if there is no such block
PinnedMemory pinMemoryAround(u64 address); // finds the block that contains the address, if the library has allocated it
void unpinMemoryBlock(u32 reference);
