// Texts for a caller's buffer.
#pragma once

#include <string>

#include "platform/types.h"

// As much as fits, with a terminator.
inline void copyCut(const std::string& text, char* buffer, u32 size)
{
    if (size > 0) buffer[text.copy(buffer, size - 1)] = '\0';
}
