// The trigger lines of a board and the signals inside it: levels, counted edges, and which of them drives which line.
// All of it is guarded by the board's lock.
#pragma once

#include <array>
#include <functional>
#include <optional>

#include "runtime/status.h"
#include "simulator/control.h"
#include "simulator/interrupts.h"

namespace simulator {

// The signals inside a board go by kind and number, as lines do.
enum SignalKind : u32 {
    lowSignal = softwareLine + 1, // always
    acquiringSignal,              // one for each channel
    frameSignal,                  // likewise: high while a frame comes in
    pulseSignal,                  // one for each generator: high while it is active
    signalKinds
};

// What a line or a gate follows.
struct Source {
    u32 kind = lowSignal; // or a LineKind
    u32 number = 0;
    bool inverted = false;
};

class TriggerLines {
public:
    explicit TriggerLines(Interrupts& interrupts) : interrupts_(interrupts) {}

    // Called after a change, when all lines have followed it.
    void listen(std::function<void()> listener) { listener_ = std::move(listener); }

    void set(u32 kind, u32 line, bool high, u64 transitions = 1); // a driven line follows its source alone
    u32 levels(u32 kind) const;                                   // a bit each
    u64 countEdges(u32 kind, u32 line, bool rising) const;

    // Only a reserved line tells the library of its edges.
    void reserve(u32 kind, u32 line, Status& status);
    void release(u32 kind, u32 line, Status& status);
    void report(InterruptStatusSnapshot& snapshot, bool clear);
    void forgetUsers(); // reservations and drives

    // A line whose drive ends keeps its level until something changes it.
    void drive(u32 kind, u32 line, const Source& source, Status& status);
    void endDrive(u32 kind, u32 line);
    void endDrivesBy(u32 sourceKind, u32 number);
    bool drivesALine(u32 sourceKind, u32 number) const;

private:
    static constexpr u32 lineKinds = isoOutputLine + 1, linesOfAKind = 9;
    struct Line {
        bool high = false;
        u32 reservations = 0;
        u64 news = 0; // transitions since the library looked
        u64 rising = 0, falling = 0;
        std::optional<Source> source;
        bool isChanging = false;

        bool follows(u32 kind, u32 number) const { return source && source->kind == kind && source->number == number; }
    };
    Line* find(u32 kind, u32 line, Status& status);
    void change(u32 kind, u32 number, bool high, u64 transitions);

    Interrupts& interrupts_;
    std::array<std::array<Line, linesOfAKind>, signalKinds> lines_;
    std::function<void()> listener_;
};

} // namespace simulator
