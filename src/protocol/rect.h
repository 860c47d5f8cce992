// A rectangle of pixels, as records and attributes hold it: right and bottom follow from the other four.
#pragma once

#include <algorithm>

#include "platform/types.h"

struct Rect {
    u32 left = 0, width = 0, top = 0, height = 0, right = 0, bottom = 0;

    constexpr Rect() = default;
    constexpr Rect(u32 left, u32 width, u32 top, u32 height)
        : left(left), width(width), top(top), height(height), right(left + width), bottom(top + height)
    {
    }

    constexpr bool isEmpty() const { return width == 0 || height == 0; }

    // right and bottom don't take part: a stored default may hold anything there.
    friend constexpr bool operator==(const Rect& a, const Rect& b)
    {
        return a.left == b.left && a.width == b.width && a.top == b.top && a.height == b.height;
    }
};

// All zero for rectangles that don't overlap or only touch.
constexpr Rect intersect(const Rect& a, const Rect& b)
{
    const u32 left = std::max(a.left, b.left), right = std::min(a.right, b.right);
    const u32 top = std::max(a.top, b.top), bottom = std::min(a.bottom, b.bottom);
    return left < right && top < bottom ? Rect(left, right - left, top, bottom - top) : Rect();
}

constexpr bool contains(const Rect& outer, const Rect& inner)
{
    return intersect(outer, inner) == inner;
}
