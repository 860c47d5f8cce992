#include "device/smartcamera/acquisition_trigger_sorvik.h"

std::unique_ptr<AcquisitionTrigger> AcquisitionTriggerSorvik::clone() const
{
    auto copy = std::make_unique<AcquisitionTriggerSorvik>(unit());
    copy->settings = settings;
    return copy;
}

void AcquisitionTriggerSorvik::acquire(Status& status)
{
    AcquisitionTriggerThirdGen::acquire(status);
    if (settings.action != TriggerAction::buffer) status.fail(GRABIX_ERROR_BAD_TRIGGER_ACTION);
}

void AcquisitionTriggerSorvik::program(Status& status)
{
    if (settings.lineKind == isoInputLine) AcquisitionTriggerThirdGen::program(status);
}

u32 AcquisitionTriggerSorvik::engineInput() const
{
    constexpr u32 startOfExposure = 11;
    return startOfExposure;
}
