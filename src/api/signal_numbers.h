// How callers name a signal: by its type and a number, or in the older functions by one constant for both.
#pragma once

#include <optional>

#include "grabix/signals.h"
#include "runtime/status.h"

class GrabixAcqUnit;

inline constexpr u32 noSignal = GRABIX_SIGNAL_NONE;

struct Signal {
    u32 type = GRABIX_SIGNAL_EXTERNAL;
    u32 line = 0; // or the number of a status signal

    bool operator==(const Signal&) const = default;
};

std::optional<Signal> findLine(i32 constant);
std::optional<Signal> findLineOrStatus(i32 constant);

Signal toLine(i32 constant, Status& status); // GRABIX_LINE_NONE passes, as noSignal
Signal toWaitSignal(i32 constant, Status& status);

// The kind of a line that the unit's board has.
u32 findBoardLine(GrabixAcqUnit& unit, const Signal& signal, Status& status);
