#include "simulator/trace.h"

#include <algorithm>

namespace simulator {

namespace {

// Requests whose last argument is the address of a record, with its size.
constexpr struct {
    u32 id, size;
} untypedRecords[] = {
    {27, 108}, {28, 16}, {29, 12}, {30, 12}, {32, 108}, {63, 32},
    {64, 36},  {66, 7},  {68, 5},  {87, 7},  {96, 80},  {119, 36},
};

// Those whose last argument is a memory block that the driver reads.
constexpr u32 blockRequests[] = {23, 24, 31, 65, 69, 70};
constexpr u32 serialWrite = 79;

} // namespace

void Tracer::keepBlock(u32 reference)
{
    const Memory memory = memoryBlock(reference);
    keep(memory.data, memory.size);
}

void Tracer::noteUntyped()
{
    const auto& arguments = traced_.arguments;
    for (const auto& row : untypedRecords)
        if (row.id == traced_.id && arguments.back()) keep(reinterpret_cast<const void*>(arguments.back()), row.size);
    if (std::count(std::begin(blockRequests), std::end(blockRequests), traced_.id))
        keepBlock(static_cast<u32>(arguments.back()));
    if (traced_.id == serialWrite) keep(reinterpret_cast<const void*>(arguments[2]), arguments[3]);
}

} // namespace simulator
