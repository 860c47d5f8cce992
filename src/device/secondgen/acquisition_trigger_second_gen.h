// An acquisition trigger of the second generation. This class only reserves the trigger line. The kernel driver gets
// the action of the trigger with the setup, in the record that describe() returns.
#pragma once

#include "device/routing/trigger_lines.h"
#include "device/signals/acquisition_triggers.h"

class GrabixBoardSecondGen;

class AcquisitionTriggerSecondGen final : public AcquisitionTrigger {
public:
    AcquisitionTriggerSecondGen(GrabixBoardSecondGen& board, u32 channel) : board_(board), channel_(channel) {}
    std::unique_ptr<AcquisitionTrigger> clone() const override;
    AcquisitionTriggerRecord describe(Status& status) const override;
    void acquire(Status& status) override;
    void release(Status& status) override;
    void program(Status& status) override { resources_.reserve(status); }
    void unprogram(Status& status) override { resources_.release(status); }

private:
    GrabixBoardSecondGen& board_;
    const u32 channel_;
    ResourceSet resources_;
    u32 physicalLine_ = 0; // valid after acquire()
};
