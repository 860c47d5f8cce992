// The pattern generator of a unit drives up to eight output lines with a repeating waveform, as the unit's attributes
// ask. The first four are the camera's control lines.
#pragma once

#include "protocol/records.h"
#include "runtime/status.h"

class GrabixAcqUnit;

// Third generation: the kernel driver gets the waveform and a setup block.
class PGLineListThirdGen {
public:
    explicit PGLineListThirdGen(GrabixAcqUnit& unit) : unit_(unit) {}

    void setInitialStates(Status& status); // with the camera's initialization
    void program(Status& status);          // with the commit
    void unprogram(Status& status);
    void shutdown(Status& status);

private:
    GrabixAcqUnit& unit_;
    PGSetupBlock setup_;
};
