// Events: one thread waits for an event, and another thread signals it.
#pragma once

#include <condition_variable>
#include <mutex>

#include "platform/types.h"

inline constexpr u32 forever = 0xFFFFFFFF; // no time limit; all other limits are in milliseconds

// An event between threads of the library. Creating it can't fail.
class LocalEvent {
public:
    enum class Kind {
        pulse, // a successful wait resets the event; several signals before a wait count as one
        level, // stays set until reset() is called
    };

    explicit LocalEvent(Kind kind = Kind::pulse) : kind_(kind) {}

    void set();
    void reset();
    bool wait(u32 milliseconds); // returns false after a time-out

private:
    const Kind kind_;
    std::mutex mutex_;
    std::condition_variable changed_;
    bool on_ = false;
};

// An event that the kernel driver can also signal. The driver knows its handle.
class Event : public LocalEvent {
public:
    explicit Event(Kind kind = Kind::pulse);
    ~Event();

    u64 handle() const { return handle_; }

private:
    u64 handle_;
};

// The kernel driver calls this function to set or reset an event. It does nothing if the event no longer exists.
void signalEvent(u64 handle, bool on);
