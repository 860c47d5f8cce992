// What the parts of a board share: its lock, and the event that informs the library about news.
#pragma once

#include <condition_variable>
#include <mutex>

#include "simulator/memory.h"

namespace simulator {

// The lock is held during everything that happens on the board. A thread that waits for `changed` releases it
// meanwhile.
struct Interrupts {
    std::mutex lock;
    std::condition_variable_any changed;
    u64 event = 0;

    void signal() const
    {
        if (event) host().signalEvent(event, true);
    }
};

} // namespace simulator
