// The pattern generator of the third generation. The kernel driver gets the waveform and all settings in a
// PGSetupBlock.
#pragma once

#include <vector>

#include "device/signals/pattern_lines.h"
#include "protocol/records.h"

class GrabixAcqUnit;

class PGLineListThirdGen : private PGLineList {
public:
    explicit PGLineListThirdGen(GrabixAcqUnit& unit);

    void setInitialStates(Status& status); // called when the camera is initialized
    void program(Status& status);          // called by the commit; loads the waveform
    void unprogram(Status& status);
    void shutdown(Status& status);

private:
    void setControlLines(Status& status);
    void setGate(Status& status);

    GrabixAcqUnit& unit_;
    PGSetupBlock setup_;
};

// Converts the transitions for the hardware. Its counter counts up to the end of its range, so the time of an entry is
// the number of ticks that are left until then. If the last transition comes before `minimumTicks`, an additional
// entry, which changes no line, makes the waveform longer.
std::vector<PGWaveformEntry> makeWaveformThirdGen(const PGTransitions& transitions, u32 minimumTicks);
