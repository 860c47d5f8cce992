// Converts the values of attributes to the text in an attribute file, and back.
#pragma once

#include <string>
#include <string_view>

#include "attributes/value_types.h"

// These functions return the text without a line end.
std::string toText(u32 value);
std::string toText(double value);
std::string toText(const LinesVector& value);
std::string toText(const Rect& value);
std::string toText(const std::string& value);
std::string toText(const WaveformVector& value);
std::string toText(u64 value);
std::string toText(Bool32 value);

// These functions read a value and its line end from the beginning of `text`, and remove them from it. If the text is
// damaged, they return false and change nothing. If a vector has more elements than the text, its other elements stay
// unchanged.
bool takeValue(std::string_view& text, u32& value);
bool takeValue(std::string_view& text, double& value);
bool takeValue(std::string_view& text, LinesVector& value);
bool takeValue(std::string_view& text, Rect& value);
bool takeValue(std::string_view& text, std::string& value);
bool takeValue(std::string_view& text, WaveformVector& value);
bool takeValue(std::string_view& text, u64& value);
bool takeValue(std::string_view& text, Bool32& value);
