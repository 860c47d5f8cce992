// The texts of the statuses, a table for each language. The status 0xBFF60000 + n has the text with the number n. All
// languages have the same numbers; a text fits the 255 bytes that applications reserve for it.
#pragma once

#include <span>

#include "platform/types.h"

struct Message {
    i32 number;
    const char* text; // UTF-8
};
using Messages = std::span<const Message>;

extern const Messages englishMessages, germanMessages, frenchMessages, japaneseMessages;
