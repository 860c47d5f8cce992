// The texts for status codes, with a table for each language. The text with the number n belongs to the status
// 0xBFF60000 + n. All tables must have the same numbers. A text must fit into the 255 bytes that applications reserve
// for it, including the terminating 0.
#pragma once

#include <span>

#include "platform/types.h"

struct Message {
    i32 number;
    const char* text; // UTF-8
};
using Messages = std::span<const Message>;

extern const Messages englishMessages, germanMessages, frenchMessages, japaneseMessages;
