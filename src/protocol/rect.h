// A rectangle of pixels, as it is stored in records and attributes. `right` and `bottom` are the first column and row
// outside of it.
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

    // Ignores `right` and `bottom`, because the default values of attributes may contain anything there.
    friend constexpr bool operator==(const Rect& a, const Rect& b)
    {
        return a.left == b.left && a.width == b.width && a.top == b.top && a.height == b.height;
    }
};

// Returns an empty rectangle if the two don't overlap.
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
