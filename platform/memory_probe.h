// Whether memory that a caller names can be written, asked of the system without changing a byte of it.
#pragma once

#include "platform/types.h"

// Pages that were never touched come into being by this. Where the system can't tell (Linux before 5.14), only address
// 0 and a range that wraps around are refused.
bool isWritable(u64 address, u64 size);

// For memory that isn't, by that: a screen's or another device's can't be populated, but takes a byte. It changes.
bool takesByte(u64 address);
