// What a channel of a third-generation board supports. The kernel driver fills in this table, because it depends on the
// firmware of the board.
#pragma once

#include <array>

#include "platform/types.h"

// Each entry from tapsPerXZone to dataValidMode belongs to an attribute. If the entry's `restricted` is 1, this
// attribute accepts only the entry's `value`. For the other entries, the library reads only `value`. In longestLine,
// this is a length. In the others, 1 means yes, and 0 means no.
namespace capability {
enum Entry : u32 {
    testImages = 0,
    camera = 1,
    tapsPerXZone = 3,
    xZones = 4,
    tapsPerYZone = 6,
    yZones = 7,
    timeSlots = 8,
    bitsPerPixel = 9,
    cameraTaps = 10,
    dataValidMode = 11,
    binaryLookupTables = 12,
    lineIsLimited = 13,
    longestLine = 14, // in words of 8 bytes; valid only if lineIsLimited is 1
    pulseUpdate = 16,
    entries = 17,
};
}

struct CapabilityTable {
    std::array<u8, capability::entries> restricted{};
    u8 padding[3] = {};
    std::array<u32, capability::entries> value{};
};
static_assert(sizeof(CapabilityTable) == 88);
