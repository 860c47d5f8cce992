// The trigger lines of a board: levels, counted edges, and the drives that connect one line to another. All of it is
// guarded by the board's lock.
#pragma once

#include <array>
#include <vector>

#include "runtime/status.h"
#include "simulator/control.h"
#include "simulator/interrupts.h"

namespace simulator {

class TriggerLines {
public:
    explicit TriggerLines(Interrupts& interrupts) : interrupts_(interrupts) {}

    void set(u32 kind, u32 line, bool high, u32 transitions = 1);
    u32 levels(u32 kind) const; // a bit each
    u64 countEdges(u32 kind, u32 line, bool rising) const;

    // Only a reserved line tells the library of its edges.
    void reserve(u32 kind, u32 line, Status& status);
    void release(u32 kind, u32 line, Status& status);
    void report(InterruptStatusSnapshot& snapshot, bool clear);
    void forgetUsers(); // reservations and drives

    struct Drive {
        u32 kind, line; // driven
        u32 sourceKind, source;
        bool invert;
    };
    void drive(const Drive& drive, Status& status);
    void endDrive(u32 kind, u32 line); // the line keeps its level until something changes it
    void setAcquiring(bool acquiring); // the signal inside the board that a line can be driven with

private:
    static constexpr u32 kinds = 5, linesOfAKind = 9;
    struct Line {
        bool high = false;
        u32 reservations = 0;
        u32 news = 0; // transitions since the library looked
        u64 rising = 0, falling = 0;
    };
    Line* find(u32 kind, u32 line, Status& status);
    bool levelOf(const Drive& drive) const;
    void followSources();
    void change(Line& line, bool high, u32 transitions);

    Interrupts& interrupts_;
    std::array<std::array<Line, linesOfAKind>, kinds> lines_;
    std::vector<Drive> drives_;
    u32 acquiring_ = 0;
};

} // namespace simulator
