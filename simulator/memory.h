// Memory that the driver can access: its own allocations, and the memory blocks of the process that has loaded it.
// Addresses and block numbers are always looked up first, because they may be invalid. Memory isn't freed while a
// Memory object refers to it.
#pragma once

#include <cstddef>
#include <cstring>
#include <memory>
#include <vector>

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
template <class Record>
std::vector<Record> recordsInBlock(u32 reference)
{
    const Memory memory = memoryBlock(reference);
    std::vector<Record> records(memory.size / sizeof(Record));
    if (!records.empty()) std::memcpy(records.data(), memory.data, records.size() * sizeof(Record));
    return records;
}

// Returns the memory from the address to the end of its allocation or memory block. The result is empty if the address
// is in neither.
Memory memoryFrom(u64 address);

// Allocates whole pages. After freeMemory(), `free` is called as soon as no Memory object refers to them. Throws
// std::bad_alloc.
void allocateMemory(u32 size, void (*free)(void*), KernelMemoryDescriptor& descriptor);
void freeMemory(u64 address);

// The library's functions that the driver calls. The first connection through GRABIXDisp sets them for the rest of the
// process.
const KernelHost& host();
void setHost(const KernelHost& host);

} // namespace simulator
