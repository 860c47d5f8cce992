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

    void initialize(Status& status); // called when the camera is initialized; sets the lines to their idle states
    void program(Status& status);    // called by the commit; loads the waveform
    void unprogram(Status& status);
    void shutdown(Status& status);

private:
    void setControlLines(Status& status);
    void setGate(Status& status);

    GrabixAcqUnit& unit_;
    PGSetupBlock setup_;
};

// Converts the transitions for the hardware. It gets the time of each one as the number of ticks from there to the end
// of its counter's range, which has 24 bits, or 32 bits for long waveforms. If the last transition comes before
// `minimumTicks`, an additional entry, which changes no line, makes the waveform longer.
std::vector<PGWaveformEntry> makeWaveformThirdGen(const PGTransitions& transitions, u32 minimumTicks);
