// What a third-generation channel can do, as the driver tells. It depends on the firmware of the board.
#pragma once

#include <array>

#include "platform/types.h"

// Some entries stand for a setting: where one is restricted, the setting takes no other value than the entry's. The
// others answer yes or no, or give a limit.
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
    longestLine = 14, // in words of eight bytes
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
