// Rounds the results of formulas to codes for chips. Some codes are negative.
#pragma once

#include <cmath>
#include <limits>

#include "platform/types.h"

// Halves are rounded up. Values outside the limits are replaced by the nearer limit, and NaN by `lowest`.
inline i32 nearestCode(double value, i32 lowest = std::numeric_limits<i32>::min(),
                       i32 highest = std::numeric_limits<i32>::max())
{
    const double code = std::floor(value + 0.5);
    return code >= highest ? highest : code > lowest ? static_cast<i32>(code) : lowest;
}
