// Whether memory that a caller names can be written, asked of the system without changing a byte of it.
#pragma once

#include "platform/types.h"

// Pages that were never touched come into being by this. Where the system can't tell (Linux before 5.14), only address
// 0 and a range that wraps around are refused.
bool isWritable(u64 address, u64 size);

// Asks by changing the byte, for memory that can't be populated though it can be written, as a screen's.
bool takesByte(u64 address);
