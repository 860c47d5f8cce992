// An event that other threads and, by its number, the kernel driver can signal.
#pragma once

#include <memory>

#include "platform/types.h"

inline constexpr u32 forever = 0xFFFFFFFF; // as a time limit in milliseconds

struct EventState;

class Event {
public:
    enum class Kind {
        pulse, // a wait takes the signal; signals that nobody waited for merge into one
        level, // stays on until it is reset
    };

    explicit Event(Kind kind = Kind::pulse);
    ~Event();
    Event(const Event&) = delete;
    Event& operator=(const Event&) = delete;

    u64 handle() const { return handle_; }
    void set();
    void reset();
    bool wait(u32 milliseconds); // false when the time ran out

private:
    std::shared_ptr<EventState> state_;
    u64 handle_;
};

// What the kernel driver calls. A number that names no event any more is ignored.
void signalEvent(u64 handle, bool on);
