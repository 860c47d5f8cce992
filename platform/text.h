// Converts text between wide characters, UTF-8 and other encodings. Also compares text and parses numbers.
#pragma once

#include <string>
#include <string_view>

#include "platform/types.h"

// Both functions replace invalid characters by U+FFFD.
std::string toUtf8(std::wstring_view text);
std::wstring toWide(std::string_view utf8);

// Both ignore the locale, and only know the case of the letters A to Z.
std::string toLowerCase(std::string_view text);
bool equalsIgnoringCase(std::string_view a, std::string_view b);

// Converts text to the encoding of a Windows code page. For the numbers 0 to 3 and for unknown code pages, this is
// UTF-8. Characters that the encoding doesn't have become question marks.
std::string toCodePage(std::wstring_view text, u32 codePage);

// Returns the number at the beginning of a text, or `fallback` if there is none. Works like strtod(), but always
// expects a decimal point, whatever the locale.
double parseDouble(const std::string& text, double fallback = 0);
