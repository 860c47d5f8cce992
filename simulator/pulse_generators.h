// What makes pulses on a board: the pulse slots of the third generation, or the counters of the timing chip. Each has a
// signal of the kind pulseSignal. All of it is guarded by the board's lock.
//
// Edges are counted from the clock whenever somebody looks, and by a thread at most once a millisecond. So none is
// lost, but those of a fast train come in bulk, and a gate that follows such a train sees one edge of each bulk.
#pragma once

#include <chrono>
#include <condition_variable>
#include <map>
#include <thread>

#include "simulator/trigger_lines.h"

namespace simulator {

class PulseGenerators {
public:
    static constexpr u32 count = 6;
    enum class Mode { train, once, eachEdge };
    struct Settings {
        double hertz;
        u64 delay, width; // ticks
        Mode mode;
        std::optional<Source> gate; // none: at once
    };

    PulseGenerators(Interrupts& interrupts, TriggerLines& lines);

    void start(u32 number, const Settings& settings);
    void setTiming(u32 number, u64 delay, u64 width); // the rest or the pulse that is under way begins anew
    void stop(u32 number);
    void close(); // stops all; lends the lock

    void catchUp(); // makes the edges that are due

private:
    using Clock = std::chrono::steady_clock;
    struct Generator : Settings {
        enum class Phase { waiting, resting, active, spent } phase = Phase::waiting;
        u64 gateEdges = 0;        // seen so far
        Clock::time_point origin; // of the ticks
        u64 phaseBegan = 0;       // ticks

        bool runs() const { return phase == Phase::resting || phase == Phase::active; }
        u64 lengthOf(Phase which) const;
        u64 advance(Clock::time_point now); // the transitions on the way
        Clock::time_point nextEdge() const;
    };
    u64 countGateEdges(const Generator& generator) const;
    void begin(Generator& generator, Generator::Phase phase);
    void run();

    Interrupts& interrupts_;
    TriggerLines& lines_;
    std::map<u32, Generator> started_;
    bool isCatchingUp_ = false;

    std::thread thread_; // from the first start to the close
    std::condition_variable_any changed_;
    bool running_ = false, closing_ = false;
};

} // namespace simulator
