// An acquisition trigger of a smart camera. It can only start an exposure, and comes from an isolated input or from
// software.
#pragma once

#include "device/thirdgen/acquisition_trigger_third_gen.h"

class AcquisitionTriggerSorvik final : public AcquisitionTriggerThirdGen {
public:
    using AcquisitionTriggerThirdGen::AcquisitionTriggerThirdGen;

    std::unique_ptr<AcquisitionTrigger> clone() const override;
    void acquire(Status& status) override;
    void program(Status& status) override;

private:
    u32 engineInput() const override;
};
