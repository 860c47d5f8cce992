// The attributes that a unit has for each of its taps.
#pragma once

#include "grabix/attributes.h"
#include "platform/types.h"

inline constexpr u32 maxTaps = 8;

struct TapIds {
    u32 validRect, direction, dataLanes, firstDataLane;
};
inline constexpr TapIds tapIds[maxTaps] = {
    {IMG_ATTR_TAP_0_VALID_RECT, IMG_ATTR_TAP_0_DIRECTION, IMG_ATTR_TAP_0_DATALANES, IMG_ATTR_TAP_0_FIRST_DATALANE},
    {IMG_ATTR_TAP_1_VALID_RECT, IMG_ATTR_TAP_1_DIRECTION, IMG_ATTR_TAP_1_DATALANES, IMG_ATTR_TAP_1_FIRST_DATALANE},
    {IMG_ATTR_TAP_2_VALID_RECT, IMG_ATTR_TAP_2_DIRECTION, IMG_ATTR_TAP_2_DATALANES, IMG_ATTR_TAP_2_FIRST_DATALANE},
    {IMG_ATTR_TAP_3_VALID_RECT, IMG_ATTR_TAP_3_DIRECTION, IMG_ATTR_TAP_3_DATALANES, IMG_ATTR_TAP_3_FIRST_DATALANE},
    {IMG_ATTR_TAP_4_VALID_RECT, IMG_ATTR_TAP_4_DIRECTION, IMG_ATTR_TAP_4_DATALANES, IMG_ATTR_TAP_4_FIRST_DATALANE},
    {IMG_ATTR_TAP_5_VALID_RECT, IMG_ATTR_TAP_5_DIRECTION, IMG_ATTR_TAP_5_DATALANES, IMG_ATTR_TAP_5_FIRST_DATALANE},
    {IMG_ATTR_TAP_6_VALID_RECT, IMG_ATTR_TAP_6_DIRECTION, IMG_ATTR_TAP_6_DATALANES, IMG_ATTR_TAP_6_FIRST_DATALANE},
    {IMG_ATTR_TAP_7_VALID_RECT, IMG_ATTR_TAP_7_DIRECTION, IMG_ATTR_TAP_7_DATALANES, IMG_ATTR_TAP_7_FIRST_DATALANE},
};

// If the first data lane of a tap isn't set, the tap begins on the lane that has the number of the tap.
inline constexpr u32 unsetLane = 0xFFFFFFFF;
constexpr u32 firstLane(u32 tap, u32 firstDataLane)
{
    return firstDataLane == unsetLane ? tap : firstDataLane;
}
