// Analog boards have a memory for calibration values, which were measured when the board was made. It consists of words
// of 32 bits.
#pragma once

#include "platform/memory_block.h"
#include "runtime/kernel_channel.h"

inline constexpr u32 calibrationOffset = 272; // of the first value, in bytes

// Reads the calibration values into `table`. If `device` is INVALID_DEVICE_HANDLE, the table stays unchanged.
template <class Table>
void readCalibration(u32 device, Table& table, Status& status)
{
    const MemoryBlock block = MemoryBlock::wrap(&table, sizeof table);
    kernelReadBlock32(device, calibrationWindow, calibrationOffset, block.reference(), sizeof table / 4, status);
}
