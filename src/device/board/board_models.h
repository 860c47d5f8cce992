// The models of boards, a row each, in the order of their columns in the attribute registries.
#pragma once

#include <memory>
#include <span>
#include <vector>

#include "device/board/board.h"

struct BoardModel {
    u32 typeCode;
    std::vector<u32> fpgaClassNumbers;

    // Without the extended I/O a board has that many external lines and no isolated ones. `everyBoard` has it always.
    static constexpr u32 everyBoard = 0xFFFFFFFF;
    u32 externalLinesWithoutExtendedIO = everyBoard;

    // None for a model whose hardware the library can't drive yet.
    std::unique_ptr<GrabixBoard> (*create)(const BoardModel&, KernelDevice device, const BoardInfo&, Status&) = nullptr;

    // Smart cameras report one of two families of codes instead of the model's own.
    static constexpr u32 smartCamera = 0x61FF;
    bool claims(u32 code) const
    {
        const u32 family = code & 0xFF0F;
        return typeCode == smartCamera ? family == 0x6102 || family == 0x6104 : code == typeCode;
    }
};

std::span<const BoardModel> boardModels();
u32 columnOf(const BoardModel& model);
