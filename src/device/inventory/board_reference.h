// How the floors above get at an open board: GrabixBoard::find and the functions that open one give this.
#pragma once

#include <memory>

#include "device/unit/acq_unit.h"

// Keeps a board and one of its units alive and holds the board's lock for this thread.
class BoardReference {
public:
    BoardReference() = default;
    ~BoardReference() { release(); }
    BoardReference(BoardReference&& other) noexcept;

    explicit operator bool() const { return unit_ != nullptr; }
    GrabixBoard& board() const { return *board_; }
    GrabixAcqUnit& unit() const { return *unit_; }

private:
    friend class GrabixBoard;
    explicit BoardReference(GrabixBoard* board); // counted already; takes the lock
    void release();

    GrabixBoard* board_ = nullptr;
    std::shared_ptr<GrabixAcqUnit> unit_;
};
