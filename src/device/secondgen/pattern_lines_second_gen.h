// The pattern generator of the second generation: counter 0 of the timing chip times the waveform, and the chip's first
// eight pins put it out.
#pragma once

#include "device/routing/events.h"
#include "device/signals/pattern_lines.h"
#include "protocol/records.h"

class GrabixAcqUnitSecondGen;

// It holds the pins, so it lives from the unit's open to its close. A step that fails leaves nothing behind; the steps
// that take something back run after an error too.
class PGLineListSecondGen : private PGLineList {
public:
    PGLineListSecondGen(GrabixAcqUnitSecondGen& unit, Status& status); // reads no attribute
    ~PGLineListSecondGen();

    void setInitialStates(Status& status); // with the camera's initialization
    void shutdown(Status& status);         // with the close

    void configure(Status& status); // first ends a pattern that was left running
    void deallocateResources(Status& status);

    void program(Status& status); // with the commit
    void idleLines(Status& status);

    void fillAcquisitionSetup(AcquisitionSetupRecord& setup) const;

private:
    struct PGLineSecondGen {
        OzuPinHandle pin;
        ResourceSet resources;
        void setPinMode(u32 mode, Status& status);
    };

    // What configure makes of the attributes. Without a transition there is nothing to time.
    struct Timing {
        ResourceSet resources;
        OzuCounterHandle counter;
        OzuCounterHandle skipCounter;
        EventHandle captureEvent;
        u32 endTicks = 0;
        bool captureFollows = false;
        bool hasInternalGate = false;
    };
    struct Gate;

    void applyIdleState(u32 line, Status& status);
    bool hasIdleOutput() const { return ownSourceMask_ != 0 || anyLineDriven_; }
    bool isInOwnSourceMask(u32 line) const { return ownSourceMask_ >> line & 1; }
    void enableGenerator(Status& status) const;
    void disableGenerator(Status& status) const;
    Gate readGate(Status& status) const;
    void addCounter(Timing& timing, const Gate& gate, Status& status) const;
    ResourceHandle addGate(Timing& timing, const Gate& gate, Status& status) const;
    void loadWaveform(Status& status) const;

    GrabixAcqUnitSecondGen& unit_;
    std::array<PGLineSecondGen, 8> lines_;
    u32 ownSourceMask_ = 0; // the control lines that were given to another source
    bool anyLineDriven_ = false;
    bool differential_ = true;
    Timing timing_;
    bool programmed_ = false;
};
