// The lock of a board or of a serial port. A thread may take it again while it holds it, and others get it in the order
// in which they asked. Beyond that a holder can
//   - park its hold while it waits for something else, and take it back with all its levels;
//   - hand it to a thread that has parked its own or waits for one, and go on when that thread has let go.
// So state changes, the waits that they end and the threads that they wake run strictly one after another.
#pragma once

#include <condition_variable>
#include <list>
#include <mutex>
#include <vector>

#include "platform/types.h"

class AccessManager {
public:
    void acquireExclusive();
    void release();

    void suspend();
    void resume(); // at once when the hold has been handed back meanwhile

    void handOver(u32 targetThread); // returns when the hold comes back

private:
    struct Hold {
        u32 thread = 0; // 0: free
        u32 levels = 0;
    };
    struct Waiter {
        Hold hold;
        bool admitted = false;
        std::condition_variable changed;
    };

    void wait(std::unique_lock<std::mutex>& guard, Hold hold, std::list<Waiter*>::iterator place);
    void admitNext();

    std::mutex guard_;
    Hold owner_;
    std::list<Waiter*> waiters_;
    std::vector<Hold> parked_;
};

// The usual way to hold one.
class AccessHold {
public:
    explicit AccessHold(AccessManager& access) : access_(access) { access_.acquireExclusive(); }
    ~AccessHold() { access_.release(); }
    AccessHold(const AccessHold&) = delete;

private:
    AccessManager& access_;
};
