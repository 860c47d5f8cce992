// Wide text and text in UTF-8 or another encoding.
#pragma once

#include <string>
#include <string_view>

#include "platform/types.h"

std::string toUtf8(std::wstring_view text); // what isn't valid becomes U+FFFD
std::wstring toWide(std::string_view utf8);

// Case as ASCII knows it, whatever the locale.
std::string toLowerCase(std::string_view text);
bool equalsIgnoringCase(std::string_view a, std::string_view b);

// In the encoding of a Windows code page; 0, 1 and 3 stand for the system's own, UTF-8. Unknown ones too.
std::string toCodePage(std::wstring_view text, u32 codePage);

// The number at the front of a text as strtod reads it, with a decimal point whatever the locale.
double parseDouble(const std::string& text, double withoutOne = 0);
