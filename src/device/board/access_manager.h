// The lock of a board or of a serial port. A thread may take it again while it holds it, and others get it in the order
// in which they asked, or go without it when their time is up. Beyond that a holder can
//   - park its hold while it waits for something else, and take it back with all its levels;
//   - hand it to a thread that has parked its own or waits for one, and go on when that thread has let go.
// So state changes, the waits that they end and the threads that they wake run strictly one after another.
// Nothing here needs memory or can fail.
#pragma once

#include <mutex>

#include "platform/event.h"
#include "runtime/chain.h"

class AccessManager {
public:
    struct Hold {
        u32 thread = 0; // 0: free
        u32 levels = 0;
    };
    // Where a hold stays from suspend to resume.
    struct Parking {
        Hold hold;
        Parking* next = nullptr;
    };

    bool acquireExclusive(u32 milliseconds = forever); // false when the time ran out
    void release();
    bool isHeld() const; // by this thread; for assertions

    void suspend(Parking& parking);
    void resume(Parking& parking); // at once when the hold has been handed back meanwhile

    void handOver(u32 targetThread); // returns when the hold comes back

private:
    class Waiter;
    bool waitInLine(std::unique_lock<std::mutex>& guard, Hold hold, u32 milliseconds = forever);
    void admitNext();

    mutable std::mutex guard_;
    Hold owner_;
    Chain<Waiter> waiters_;
    Chain<Parking> parked_;
};

// The usual way to hold one.
class AccessHold {
public:
    explicit AccessHold(AccessManager& access, u32 milliseconds = forever)
        : access_(access), inTime_(access.acquireExclusive(milliseconds))
    {
    }
    ~AccessHold()
    {
        if (inTime_) access_.release();
    }
    AccessHold(const AccessHold&) = delete;

    explicit operator bool() const { return inTime_; } // else this holds nothing

private:
    AccessManager& access_;
    const bool inTime_;
};

// Lets others have what this thread holds, as long as it lives.
class ParkedHold {
public:
    explicit ParkedHold(AccessManager& access) : access_(access) { access_.suspend(parking_); }
    ~ParkedHold() { access_.resume(parking_); }
    ParkedHold(const ParkedHold&) = delete;

private:
    AccessManager& access_;
    AccessManager::Parking parking_;
};
