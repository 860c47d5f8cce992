#include "device/secondgen/acquisition_trigger_second_gen.h"

#include "device/secondgen/board_second_gen.h"

std::unique_ptr<AcquisitionTrigger> AcquisitionTriggerSecondGen::clone() const
{
    auto copy = std::make_unique<AcquisitionTriggerSecondGen>(board_, channel_);
    copy->settings = settings;
    return copy;
}

AcquisitionTriggerRecord AcquisitionTriggerSecondGen::describe(Status&) const
{
    return {
        .lineType = settings.lineKind,
        .line = physicalLine_,
        .polarity = settings.high,
        .action = static_cast<u32>(settings.action),
        .delayClock = tickClock,
    };
}

void AcquisitionTriggerSecondGen::acquire(Status& status)
{
    board_.checkTriggerLineAndDelay(channel_, settings, status);
    if (settings.action == TriggerAction::endOfAcquisition) status.fail(GRABIX_ERROR_BAD_TRIGGER_ACTION);
    if (status.failed()) return;
    ResourceSet resources;
    const TriggerPinHandle line =
        resources.add(board_.lines().createByLineId(settings.lineKind, settings.line, status));
    line->setPolarity(settings.high);
    resources.allocate(status);
    if (status.failed()) return;
    resources_ = std::move(resources);
    physicalLine_ = line->getPhysicalLine();
}

void AcquisitionTriggerSecondGen::release(Status& status)
{
    resources_.clear(status);
}
