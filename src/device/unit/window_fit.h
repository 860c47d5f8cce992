// The nearest acquisition window that a unit's taps can deliver, counted as users count it.
#pragma once

#include "protocol/rect.h"
#include "runtime/status.h"

class GrabixAcqUnit;

struct WindowFit {
    bool larger = false;       // else sizes shrink and offsets move inward
    bool offsetsFirst = false; // else the sizes change first
};

// All zero when nothing fits. The unit keeps the window that it has.
Rect fitUserWindow(GrabixAcqUnit& unit, const Rect& wanted, WindowFit how, Status& status);
