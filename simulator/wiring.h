// The wiring of a second-generation board: the latest records for its event slots, its external lines and the parts of
// its timing chip. After each change, the lines are connected to the signals that the records lead to. The board's lock
// guards everything here.
#pragma once

#include <map>

#include "protocol/routing_records.h"
#include "simulator/pulse_generators.h"

namespace simulator {

class Wiring {
public:
    Wiring(TriggerLines& lines, PulseGenerators& pulses) : lines_(lines), pulses_(pulses) {}

    void setIntTrig(const OzuIntTrigRecord& record);
    void setExtTrig(const OzuLineRecord& record);
    void setSynlinkLine(const OzuLineRecord& record);
    void setEvent(const EventRecord& record);
    void connect(const TriggerConnectionRecord& record);
    void forget() { records_ = {}; }

    // Starts the pulses of a counter. Does nothing if the counter drives no line, or if it counts something other than
    // clock ticks, such as lines or encoder steps, because this isn't simulated.
    void armCounter(const OzuCounterRecord& record, double boardClock);

    // Returns the Synlink line that one of the chip's external triggers listens to. Acquisition triggers contain the
    // number of this external trigger instead of that of the line.
    std::optional<u32> findSynlinkLineAt(u32 extTrig) const;

private:
    // These functions follow the connections back to the original signal. They return nothing if a part on the way
    // isn't connected. Connections that form a circle are given up after `longestWay` steps, because all others are
    // shorter.
    using Found = std::optional<Source>;
    static constexpr u32 longestWay = 8;
    Found follow(const OzuSignal& signal, u32 steps = longestWay) const;
    Found followExtTrig(u32 extTrig, u32 steps) const;
    Found followConnection(const TriggerConnectionRecord& connection, u32 steps) const;
    Found followSlot(u32 slot, u32 steps) const;
    void driveLines();

    TriggerLines& lines_;
    PulseGenerators& pulses_;
    struct {
        std::map<u32, OzuIntTrigRecord> intTrigs;
        std::map<u32, OzuSignal> extTrigs, synlinkLines;
        std::map<u32, EventRecord> slots;
        std::map<u32, TriggerConnectionRecord> toExternalLines, toExtTrigs;
    } records_;
};

} // namespace simulator
