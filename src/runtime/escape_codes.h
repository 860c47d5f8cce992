// Serial commands and answers as people write them, for example "SET\x41\r".
#pragma once

#include <string>
#include <string_view>

// The bytes of a text: \r, \n, \\, \( and \) stand for one character each, \x41 for the byte of that value. What
// follows another backslash is left out, and an escape that the text's end cuts short ends the bytes.
std::string convertEscapeCodes(std::string_view text);

// The text of any bytes, for people to read and for convertEscapeCodes.
std::string createEscapeCodes(std::string_view bytes);
