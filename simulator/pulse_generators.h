// The pulse generators of a board: the pulse slots of the third generation, or the counters of the timing chip. Each
// generator has a signal of the kind pulseSignal. The board's lock guards everything here.
//
// The edges of a pulse are computed from the time that has passed: with each request, and by a thread at most once in a
// millisecond. So no edge is lost, but the edges of a fast pulse train are counted in groups. A gate that follows such
// a train reacts to only one edge of each group.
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
        double hertz;     // ticks per second
        u64 delay, width; // ticks
        Mode mode;
        std::optional<Source> gate; // if there is no gate, the pulse starts at once
    };

    PulseGenerators(Interrupts& interrupts, TriggerLines& lines);

    void start(u32 number, const Settings& settings);
    void setTiming(u32 number, u64 delay, u64 width); // restarts the present delay or pulse
    void stop(u32 number);
    void close(); // stops all generators; releases the lock while it waits

    void catchUp(); // generates the edges that are due

private:
    using Clock = std::chrono::steady_clock;
    struct Generator : Settings {
        // A generator waits for its gate, delays the pulse, and is then active. After a single pulse it is spent.
        enum class Phase { waiting, delaying, active, spent } phase = Phase::waiting;
        u64 gateEdges = 0;        // the edges of the gate that have been handled
        Clock::time_point origin; // the time of tick 0
        u64 phaseBegan = 0;       // ticks

        bool runs() const { return phase == Phase::delaying || phase == Phase::active; }
        u64 lengthOf(Phase which) const;
        u64 advance(Clock::time_point now); // returns how often the level has changed
        Clock::time_point nextEdge() const;
    };
    u64 countGateEdges(const Generator& generator) const;
    void begin(Generator& generator, Generator::Phase phase);
    void run();

    Interrupts& interrupts_;
    TriggerLines& lines_;
    std::map<u32, Generator> started_;
    bool isCatchingUp_ = false; // catchUp() changes lines, and each change calls it again

    std::thread thread_; // runs from the first start() to close()
    std::condition_variable_any changed_;
    bool running_ = false, closing_ = false;
};

} // namespace simulator
