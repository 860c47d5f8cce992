// Checks whether a program can write to an address, without a crash if it can't.
#pragma once

#include "platform/types.h"

// Doesn't change the content of the memory, but allocates pages that haven't been used yet. Before Linux 5.14, the
// system can't answer this question. Then the function returns false only for address 0 and for a range that wraps
// around.
bool isWritable(u64 address, u64 size);

// Overwrites the byte, and returns whether this was possible. Use it if isWritable() returns false, because that
// function also rejects the mapped memory of devices, such as a graphics card.
bool canOverwriteByte(u64 address);
