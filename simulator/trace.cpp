#include "simulator/trace.h"

#include <algorithm>

namespace simulator {

namespace {

// Requests whose last argument is a memory block that the driver reads.
constexpr u32 blockRequests[] = {
    kernelProgramMicrolinearPLL.id, kernelProgramICS1523PLL.id, kernelWriteClockGeneratorRegisters.id,
    kernelProgramSamsungDecoder.id, kernelOzuPinResource.id,    kernelLoadPGWaveform.id,
};

} // namespace

void Tracer::keepBlock(u32 reference)
{
    const Memory memory = memoryBlock(reference);
    keep(memory.data, memory.size);
}

void Tracer::noteUntyped()
{
    const auto& arguments = traced_.arguments;
    if (std::count(std::begin(blockRequests), std::end(blockRequests), traced_.id))
        keepBlock(static_cast<u32>(arguments.back()));
    if (traced_.id == kernelSerialWrite.id) keep(reinterpret_cast<const void*>(arguments[2]), arguments[3]);
}

} // namespace simulator
