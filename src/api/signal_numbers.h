// Applications identify a signal by its type and its number. In older functions, a single constant stands for both.
#pragma once

#include <optional>

#include "grabix/signals.h"
#include "runtime/status.h"

class GrabixAcqUnit;

inline constexpr u32 noSignal = GRABIX_SIGNAL_NONE;

struct Signal {
    u32 type = GRABIX_SIGNAL_EXTERNAL;
    u32 line = 0; // the number of the line, or an event such as GRABIX_FRAME_DONE

    bool operator==(const Signal&) const = default;
};

// Both convert a constant, and return nothing if it is unknown. The second function also accepts events.
std::optional<Signal> findLine(i32 constant);
std::optional<Signal> findLineOrStatus(i32 constant);

// Like the functions above, but they fail if the constant is unknown. toLine() also accepts GRABIX_LINE_NONE, and
// returns the type noSignal for it.
Signal toLine(i32 constant, Status& status);
Signal toWaitSignal(i32 constant, Status& status);

// Returns the LineKind for the type of the signal. Fails if the unit's board doesn't have this line.
u32 checkBoardLine(GrabixAcqUnit& unit, const Signal& signal, Status& status);
