// What was measured of an analog board when it was made stands in a memory of its own, as words of 32 bits.
#pragma once

#include "platform/memory_block.h"
#include "runtime/kernel_channel.h"

inline constexpr u32 calibrationOffset = 272;

// On a board without hardware the table stays as it is.
template <class Table>
void readCalibration(u32 device, Table& table, Status& status)
{
    const MemoryBlock block = MemoryBlock::lend(&table, sizeof table);
    kernelReadBlock32(device, calibrationWindow, calibrationOffset, block.reference(), sizeof table / 4, status);
}
