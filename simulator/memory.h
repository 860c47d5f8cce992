// Memory that the driver reaches: what it allocated itself, and the blocks of the process that loaded it. Addresses and
// numbers are looked up and never trusted; whoever holds a piece keeps it alive.
#pragma once

#include <cstddef>
#include <memory>

#include "protocol/kernel_driver.h"
#include "protocol/records.h"

namespace simulator {

struct Memory {
    std::byte* data = nullptr;
    u64 size = 0;
    std::shared_ptr<const void> owner;

    explicit operator bool() const { return data != nullptr; }
};

Memory memoryBlock(u32 reference);
Memory memoryFrom(u64 address); // up to the end of the piece that holds the address

void allocateMemory(u32 size, u32 alignment, KernelMemoryDescriptor& descriptor); // throws std::bad_alloc
void freeMemory(u64 address);

// The process that loaded the driver. One library a process has the door.
const KernelHost& host();
void setHost(const KernelHost& host);

} // namespace simulator
