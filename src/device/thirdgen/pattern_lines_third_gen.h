// The pattern generator of the third generation: the kernel driver gets the waveform and a setup block.
#pragma once

#include <vector>

#include "device/signals/pattern_lines.h"
#include "protocol/records.h"

class GrabixAcqUnit;

class PGLineListThirdGen : private PGLineList {
public:
    explicit PGLineListThirdGen(GrabixAcqUnit& unit);

    void setInitialStates(Status& status); // with the camera's initialization
    void program(Status& status);          // with the commit
    void unprogram(Status& status);
    void shutdown(Status& status);

private:
    void setControlLines(Status& status);
    void setGate(Status& status);

    GrabixAcqUnit& unit_;
    PGSetupBlock setup_;
};

// The hardware counts up to the end of its range; a longer minimum than the last transition makes the period longer.
std::vector<PGWaveformEntry> makeWaveformThirdGen(const PGTransitions& transitions, u32 minimumTicks);
