// What the parts of a board share: its lock, and the event that tells the library of news.
#pragma once

#include <condition_variable>
#include <mutex>

#include "simulator/memory.h"

namespace simulator {

// Everything on a board happens under this lock. Who waits for `changed` lends it meanwhile.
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
