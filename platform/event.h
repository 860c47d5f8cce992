// Events that one thread waits for and another signals.
#pragma once

#include <condition_variable>
#include <mutex>

#include "platform/types.h"

inline constexpr u32 forever = 0xFFFFFFFF; // as a time limit in milliseconds

// Among the threads of the library. Making one can't fail.
class LocalEvent {
public:
    enum class Kind {
        pulse, // a wait takes the signal; signals that nobody waited for merge into one
        level, // stays on until it is reset
    };

    explicit LocalEvent(Kind kind = Kind::pulse) : kind_(kind) {}

    void set();
    void reset();
    bool wait(u32 milliseconds); // false when the time ran out

private:
    const Kind kind_;
    std::mutex mutex_;
    std::condition_variable changed_;
    bool on_ = false;
};

// One that the kernel driver can signal too, by its number.
class Event : public LocalEvent {
public:
    explicit Event(Kind kind = Kind::pulse);
    ~Event();

    u64 handle() const { return handle_; }

private:
    u64 handle_;
};

// What the kernel driver calls. A number that names no event any more is ignored.
void signalEvent(u64 handle, bool on);
