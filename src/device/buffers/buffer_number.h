// Buffers are numbered in the order in which they are acquired. The numbers have 28 bits, and begin again at 0 after
// the highest one. So the comparisons here are right only if two numbers are less than half of this range apart.
#pragma once

#include "protocol/records.h"

inline constexpr u32 bufferNumberMask = 0x0FFFFFFF, halfBufferRange = 0x08000000;

constexpr u32 bufferDistance(u32 from, u32 to)
{
    return (to - from) & bufferNumberMask;
}

// Returns whether the buffer `target` has been finished, if `count` is the number of the latest finished buffer. If
// `target` is noBuffer, the result is always true. If only `count` is noBuffer, no buffer has been finished yet, so the
// result is false.
constexpr bool hasReached(u32 target, u32 count)
{
    if (target == noBuffer || count == noBuffer) return target == noBuffer;
    const u32 ahead = bufferDistance(count, target);
    return ahead == 0 || ahead > halfBufferRange;
}

// Like hasReached(), but for a wait that has already ended, for example by a time-out.
//
// Compatibility: the result differs from that of hasReached(), but only if the numbers are exactly half of the range
// apart.
constexpr bool hasReachedAfterWait(u32 target, u32 count)
{
    if (target == noBuffer || count == noBuffer) return target == noBuffer;
    return bufferDistance(target, count) <= halfBufferRange;
}

// The latest buffers, whose images are still in memory, and their places. A place is an index among the counted
// elements of the buffer list. Don't call the functions if `last` is noBuffer or `places` is 0.
struct AvailableBuffers {
    u32 places = 0;
    u32 last = noBuffer;
    u32 lastPlace = 0;

    // Until every place has been filled once, the number of a buffer is equal to its place.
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
