#pragma once

#include <string>

#include "platform/types.h"

// Copies as much of the text as fits into the application's buffer of `size` bytes, and adds a terminating 0.
inline void copyTruncated(const std::string& text, char* buffer, u32 size)
{
    if (size > 0) buffer[text.copy(buffer, size - 1)] = '\0';
}
