// Finished buffers are counted on and on in 28 bits, so two numbers compare right as long as they lie less than half of
// that apart. noBuffer means none yet as a count and any buffer as a target.
#pragma once

#include "protocol/records.h"

inline constexpr u32 bufferNumberMask = 0x0FFFFFFF, halfBufferRange = 0x08000000;

constexpr u32 bufferDistance(u32 from, u32 to)
{
    return (to - from) & bufferNumberMask;
}

constexpr bool hasReached(u32 target, u32 count)
{
    if (target == noBuffer || count == noBuffer) return target == noBuffer;
    const u32 ahead = bufferDistance(count, target);
    return ahead == 0 || ahead > halfBufferRange;
}

// The same question after a time-out, which answers differently at exactly half the range.
constexpr bool hasReachedByTimeout(u32 target, u32 count)
{
    if (target == noBuffer || count == noBuffer) return target == noBuffer;
    return bufferDistance(target, count) <= halfBufferRange;
}

// The last buffers, which are still in memory, and their places among the counted elements of their list. The functions
// need a last buffer and a place.
struct AvailableBuffers {
    u32 places = 0;
    u32 last = noBuffer;
    u32 lastPlace = 0;

    // In the first round, numbers and places are the same.
    constexpr u32 size() const { return last == lastPlace ? last + 1 : places; }
    constexpr u32 oldest() const { return (last - size() + 1) & bufferNumberMask; }
    constexpr bool holds(u32 number) const { return bufferDistance(number, last) < size(); }

    constexpr u32 placeOf(u32 number) const
    {
        return (lastPlace + places - bufferDistance(number, last) % places) % places;
    }
    constexpr u32 latestIn(u32 place) const
    {
        return (last - (lastPlace + places - place) % places) & bufferNumberMask;
    }
};
