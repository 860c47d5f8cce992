// The values of attributes as text, a line each, as the attribute file holds them.
#pragma once

#include <string>
#include <string_view>

#include "attributes/value_types.h"

// The value's text without the line end.
std::string toText(u32 value);
std::string toText(double value);
std::string toText(const LinesVector& value);
std::string toText(const Rect& value);
std::string toText(const std::string& value);
std::string toText(const WaveformVector& value);
std::string toText(u64 value);
std::string toText(Bool32 value);

// Takes the value and its line end off the front of the text. False, with nothing taken, for a text that is damaged.
// A vector keeps the elements that the text doesn't give.
bool takeValue(std::string_view& text, u32& value);
bool takeValue(std::string_view& text, double& value);
bool takeValue(std::string_view& text, LinesVector& value);
bool takeValue(std::string_view& text, Rect& value);
bool takeValue(std::string_view& text, std::string& value);
bool takeValue(std::string_view& text, WaveformVector& value);
bool takeValue(std::string_view& text, u64& value);
bool takeValue(std::string_view& text, Bool32& value);
