// The steps of an acquisition that several exports share. The caller holds the unit's board.
#pragma once

#include "device/inventory/board_reference.h"

// Hands the unit a list and arms it.
void configureUnit(GrabixAcqUnit& unit, BufListRef list, ListOwner owner, Status& status);

// Starts. One that is waited for is stopped afterwards, however the wait ends.
enum class Return { atOnce, whenDone };
void acquire(GrabixAcqUnit& unit, Return when, Status& status);

void stopAcquisition(GrabixAcqUnit& unit, Status& status);

// Before a setup: refused while the unit acquires. Without its configuration the unit is back where attributes can be
// written.
enum class Configuration { keep, drop };
void prepareSetup(GrabixAcqUnit& unit, Configuration configuration, Status& status);

// The unit that holds a list has checked it and handed it on, so a change takes the unit back to before that, or is
// refused while the unit acquires. What is returned keeps the unit there, and others from the list, until the change is
// made.
struct ListChange {
    BoardReference owner;
    std::unique_lock<std::mutex> list;
};
ListChange prepareForChange(const BufList& list, Status& status);
