// The models of boards, a row each.
#pragma once

#include <memory>
#include <span>

#include "device/board/board.h"

struct KnownModel : BoardModel {
    std::unique_ptr<GrabixBoard> (*create)(const BoardModel&, KernelDevice device, const BoardInfo&, Status&);
};

std::span<const KnownModel> boardModels();
const KnownModel* findBoardModel(u32 typeCode); // the one that claims a board's code, or none
