// What tells one model of board from another, beside the class that drives it.
#pragma once

#include <vector>

#include "attributes/registry.h"

struct BoardModel {
    Models name; // its one bit
    u32 typeCode;
    std::vector<u32> fpgaClassNumbers;

    // Without the extended I/O a board has that many external lines and no isolated ones. `everyBoard` has it always.
    static constexpr u32 everyBoard = 0xFFFFFFFF;
    u32 externalLinesWithoutExtendedIO = everyBoard;

    bool isOneOf(Models models) const { return (name & models) != 0; }

    // Smart cameras report one of two families of codes instead of the model's own.
    bool claims(u32 code) const
    {
        const u32 family = code & 0xFF0F;
        return name == Sorvik ? family == 0x6102 || family == 0x6104 : code == typeCode;
    }
};
