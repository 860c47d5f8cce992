// From the results of formulas to the codes that chips take, of which some are negative.
#pragma once

#include <cmath>
#include <limits>

#include "platform/types.h"

// Halves round up. What lies outside is clamped, and what isn't a number is the lowest.
inline i32 nearestCode(double value, i32 lowest = std::numeric_limits<i32>::min(),
                       i32 highest = std::numeric_limits<i32>::max())
{
    const double code = std::floor(value + 0.5);
    return code >= highest ? highest : code > lowest ? static_cast<i32>(code) : lowest;
}
