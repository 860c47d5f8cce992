// The pattern generator of the second generation. Counter 0 of the timing chip times the waveform, and the first eight
// pins of the chip output it.
#pragma once

#include "device/routing/events.h"
#include "device/signals/pattern_lines.h"
#include "protocol/records.h"

class GrabixAcqUnitSecondGen;

// The object exists while the unit is open, because it owns the pins. If initialize(), configure() or program() fails,
// it undoes what it has done. The functions that release something also work if the status already holds an error.
class PGLineListSecondGen : private PGLineList {
public:
    // Doesn't read attributes, because the unit has none yet.
    PGLineListSecondGen(GrabixAcqUnitSecondGen& unit, Status& status);
    ~PGLineListSecondGen();

    void initialize(Status& status); // called when the camera is initialized; sets the lines to their idle states
    void shutdown(Status& status);   // called when the unit is closed

    void configure(Status& status); // first ends a pattern that is still running
    void deallocateResources(Status& status);

    void program(Status& status);          // called by the commit; starts the pattern
    void stopAndIdleLines(Status& status); // stops the pattern, and sets the lines to their idle states

    void fillAcquisitionSetup(AcquisitionSetupRecord& setup) const;

private:
    struct PGLineSecondGen {
        OzuPinHandle pin;
        ResourceSet resources;
        void setPinMode(u32 mode, Status& status);
    };

    // The resources and values that configure() derives from the attributes. If no line changes its level, there are no
    // counters.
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
    bool isEnabledWhenIdle() const { return linesWithOtherSignal_ != 0 || anyLineDriven_; }
    bool isInOtherSignalMask(u32 line) const { return linesWithOtherSignal_ >> line & 1; }
    void enableGenerator(Status& status) const;
    void disableGenerator(Status& status) const;
    Gate readGate(Status& status) const;
    void addCounter(Timing& timing, const Gate& gate, Status& status) const;
    ResourceHandle addGate(Timing& timing, const Gate& gate, Status& status) const;
    void loadWaveform(Status& status) const;

    GrabixAcqUnitSecondGen& unit_;
    std::array<PGLineSecondGen, 8> lines_;
    u32 linesWithOtherSignal_ = 0; // a bit for each control line that follows another signal
    bool anyLineDriven_ = false;
    bool differential_ = true;
    Timing timing_;
    bool programmed_ = false;
};
