// Tells threads that wait on a board when what they wait for has come: news from the kernel driver, for which each
// board has a thread that sleeps until there are some, or a unit's change of state. Whoever has such news holds the
// board, and lends it to the threads that they wake: one at a time, going on when that thread has let go.
#pragma once

#include <list>
#include <thread>

#include "device/interrupts/interrupt_waits.h"

class GrabixBoard;

class UserModeInterruptHandler {
public:
    UserModeInterruptHandler(GrabixBoard& board, u32 device, Status& status);
    ~UserModeInterruptHandler();

    // Blocks until the condition holds or the time runs out. The caller holds the board, which others can take
    // meanwhile. The unit may have been closed when it returns: that is GRABIX_ERROR_INVALID_INTERFACE.
    void wait(UMIWaits::Wait& condition, u32 milliseconds, Status& status);

    // Returns when every wait that this change of state ends has ended, and its thread has let the board go.
    void postEvent(u32 channel, ExecutionState newState);

    // Acts on what has happened until now, as the board's thread does when it is told of news.
    void takeNews();

private:
    using Waits = std::list<UMIWaits::Wait*>;

    void run();
    template <class Question>
    Waits takeWhere(Question isFulfilled);
    void wake(const Waits& waits);

    GrabixBoard& board_;
    const u32 device_;
    Event interrupt_;
    bool registered_ = false;
    Waits waits_;           // guarded by the board's lock
    bool stopping_ = false; // this too
    std::thread thread_;
};
