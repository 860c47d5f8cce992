// How a second-generation board is wired: the records that it got last of its event slots, its external lines and the
// parts of its timing chip. After each change the lines follow what these lead to. Guarded by the board's lock.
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

    // A counter runs only to make a pulse on a line, and none does on the encoder.
    void armCounter(const OzuCounterRecord& record, double boardClock);

    // Acquisition triggers name a Synlink line by the chip's external trigger that listens to it.
    std::optional<u32> findSynlinkLineAt(u32 extTrig) const;

private:
    // None where the way ends in something that isn't connected. So many steps are more than any way without a ring.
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
