#include "device/geometry/tap_layouts.h"

namespace {

constexpr u32 each = 0; // stands for the number of taps

// clang-format off
constexpr TapLayoutRow rows[tapLayouts] = {
    // taps    frames        blocks
    {1, 1, {{1,    1},    {1,    1}}},    // Normal
    {2, 8, {{each, 1},    {each, 1}}},    // LeftRight
    {2, 8, {{1,    each}, {1,    each}}}, // TopBottom
    {2, 8, {{each, 1},    {1,    1}}},    // Adjacent
    {4, 8, {{each, 1},    {2,    1}}},    // SplitAdjacent
    {2, 8, {{1,    each}, {1,    1}}},    // Stacked
    {4, 4, {{2,    2},    {2,    2}}},    // FourQuadrant
};
// clang-format on

} // namespace

TapGrid TapLayoutRow::gridFor(u32 taps) const
{
    const auto fill = [taps](TapGrid::Size size) {
        return TapGrid::Size{size.across == each ? taps : size.across, size.down == each ? taps : size.down};
    };
    return {fill(grid.frames), fill(grid.blocks)};
}

const TapLayoutRow& layoutRow(TapLayout layout)
{
    return rows[static_cast<u32>(layout)];
}

Rect frameOfOneTap(const Rect& image, TapGrid::Size frames, bool fieldMode)
{
    return Rect(image.left, image.width / frames.across, image.top, image.height / frames.down / (fieldMode ? 2 : 1));
}

Rect userToImage(const Rect& rect, bool fieldMode)
{
    if (!fieldMode) return rect;
    const u32 top = rect.top > 0x7FFFFFFF ? 0xFFFFFFFF : rect.top * 2; // an overflow must not make an invalid top valid
    return Rect(rect.left, rect.width, top, rect.height);
}

Rect imageToUser(const Rect& rect, bool fieldMode)
{
    return fieldMode ? Rect(rect.left, rect.width, rect.top / 2, rect.height) : rect;
}
