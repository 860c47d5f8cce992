// The eight types that the value of an attribute can have.
#pragma once

#include <array>
#include <concepts>
#include <string>

#include "protocol/rect.h"

// A flag that remembers its number. Any number other than 0 means true.
struct Bool32 {
    u32 value = 0; // Compatibility: an application that writes 5 also reads 5

    constexpr Bool32() = default;
    constexpr explicit Bool32(u32 value) : value(value) {}
    constexpr Bool32(std::same_as<bool> auto truth) : value(truth) {}
    constexpr explicit operator bool() const { return value != 0; }
    friend constexpr auto operator<=>(const Bool32&, const Bool32&) = default;
};

using LinesVector = std::array<u32, 64>;    // for each data line, the bit of a pixel that it carries
using WaveformVector = std::array<u32, 32>; // clock ticks before each change of the level; the first 0 ends the list

enum class AttributeValueType : u32 {
    U32 = 1,
    Double = 2,
    Lines = 3,
    Rectangle = 4,
    String = 5,
    Waveform = 6,
    U64 = 7,
    Bool = 8,
};

template <class T>
inline constexpr AttributeValueType valueType{};
template <>
inline constexpr AttributeValueType valueType<u32> = AttributeValueType::U32;
template <>
inline constexpr AttributeValueType valueType<double> = AttributeValueType::Double;
template <>
inline constexpr AttributeValueType valueType<LinesVector> = AttributeValueType::Lines;
template <>
inline constexpr AttributeValueType valueType<Rect> = AttributeValueType::Rectangle;
template <>
inline constexpr AttributeValueType valueType<std::string> = AttributeValueType::String;
template <>
inline constexpr AttributeValueType valueType<WaveformVector> = AttributeValueType::Waveform;
template <>
inline constexpr AttributeValueType valueType<u64> = AttributeValueType::U64;
template <>
inline constexpr AttributeValueType valueType<Bool32> = AttributeValueType::Bool;

// Clamps a number to the range of a u32. NaN becomes 0.
constexpr u32 toU32(double value)
{
    if (!(value > 0)) return 0;
    return value >= 4294967295.0 ? 0xFFFFFFFF : static_cast<u32>(value);
}

// Returns the highest number with this many bits, or with 32 if `bits` is higher.
constexpr u32 highestNumber(u32 bits)
{
    return bits < 32 ? (1u << bits) - 1 : 0xFFFFFFFF;
}
