// Each board has a thread that sleeps until the kernel driver, or a unit that changes its state, has news. It then
// holds the board, asks every wait whether the news fulfils it, and lends the board to each thread that it wakes: one
// at a time, and the pass goes on when that thread has let go.
#pragma once

#include <deque>
#include <list>
#include <thread>
#include <vector>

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
    void postEvent(u32 channel, ExecutionState oldState, ExecutionState newState);

    // Returns when the handler has looked at the hardware once more.
    void handleNews();

    // The next pass reports the end of the channel's acquisition.
    void postPrimaryEngineStopped(u32 channel);

    // As long as it lives the hardware's news stay where they are. Changes of state are still handled.
    class Pause {
    public:
        explicit Pause(UserModeInterruptHandler& handler) : handler_(handler) { handler_.paused_ = true; }
        ~Pause()
        {
            handler_.paused_ = false;
            handler_.interrupt_.set();
        }
        Pause(const Pause&) = delete;

    private:
        UserModeInterruptHandler& handler_;
    };

    // Reads the hardware's news without taking them.
    bool pollPrimaryEngineStopped(u32 channel, Status& status);

private:
    struct StateChange {
        u64 time;
        u32 channel;
        ExecutionState oldState, newState;
    };

    void run();
    void pass();
    template <class Question>
    void wakeWhere(u64 time, Question question);
    void wake(UMIWaits::Wait& wait);

    GrabixBoard& board_;
    const u32 device_;
    Event interrupt_;
    bool registered_ = false;
    std::thread thread_;
    u32 threadId_ = 0;

    // Guarded by the board's lock.
    std::list<UMIWaits::Wait*> waits_;
    std::deque<StateChange> changes_;
    std::vector<bool> primaryStopPending_;
    u64 clock_ = 0; // one step for each piece of news, so that it reaches only waits that began before it
    bool paused_ = false;
    bool stopping_ = false;
};
