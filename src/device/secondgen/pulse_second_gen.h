// A pulse of the second generation: a counter of the timing chip, with what leads to it and away from it.
#pragma once

#include "device/routing/ozu.h"
#include "device/signals/pulses.h"

class GrabixBoardSecondGen;

class OzuBasedPulseImp final : public PulseImp {
public:
    OzuBasedPulseImp(GrabixBoardSecondGen& board, const PulseParameters& pulse, Status& status);

    // These two reach no gate of the chip, so the library starts the counter itself.
    void onAcquisitionStart(Status& status) override;
    void onAcquisitionStop(Status& status) override;

private:
    void connectOutput(Status& status);
    ResourceHandle createGate(Status& status);
    ResourceHandle leadToPin(ResourceHandle signal);
    ResourceHandle createSource(Status& status);
    OzuCounterConfiguration configuration() const;
    bool isGatedBy(u32 statusSignal) const;
    void startAgain(Status& status);

    GrabixBoardSecondGen& board_;
    const PulseParameters pulse_;
    const OzuCounterHandle counter_;
    ResourceSet resources_;
    bool wasStarted_ = false; // by an acquisition
};
