// Whether memory that a caller names can be written, asked of the system without changing a byte of it.
#pragma once

#include "platform/types.h"

// Pages that were never touched come into being by this. Where the system can't tell (Linux before 5.14), only address
// 0 and a range that wraps around are refused.
bool isWritable(u64 address, u64 size);

// The same of a single byte, which changes. A device's memory, such as a screen, can't be populated, but takes it.
bool takesByte(u64 address);
