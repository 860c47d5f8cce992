// An acquisition trigger of the third generation. The kernel driver connects its line to an input of the acquisition
// engine.
#pragma once

#include <optional>

#include "device/signals/acquisition_triggers.h"

class GrabixAcqUnit;

class AcquisitionTriggerThirdGen : public AcquisitionTrigger {
public:
    explicit AcquisitionTriggerThirdGen(GrabixAcqUnit& unit) : unit_(unit) {}
    ~AcquisitionTriggerThirdGen() override;
    std::unique_ptr<AcquisitionTrigger> clone() const override;
    AcquisitionTriggerRecord describe(Status& status) const override;
    void acquire(Status& status) override;
    void release(Status&) override {}
    void program(Status& status) override;
    void unprogram(Status& status) override;

protected:
    GrabixAcqUnit& unit() const { return unit_; }

private:
    virtual u32 engineInput() const;

    GrabixAcqUnit& unit_;
    std::optional<u32> connectedInput_; // the input of the acquisition engine; empty if the trigger isn't programmed
};
