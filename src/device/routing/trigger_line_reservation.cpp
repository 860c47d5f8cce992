#include "device/routing/trigger_line_reservation.h"

#include "runtime/kernel_channel.h"
#include "runtime/steps.h"

TriggerLineReservation::~TriggerLineReservation()
{
    Status ignored;
    for (u32 line = 0; line < reserved_.size(); ++line)
        if (reserved_[line].users != 0) releaseLineResources(line, ignored);
}

void TriggerLineReservation::reserveTriggerLine(u32 line, Status& status)
{
    if (line >= reserved_.size()) status.fail(GRABIX_ERROR_BAD_TRIGGER_LINE);
    if (status.failed()) return;
    if (reserved_[line].users == 0) {
        ResourceSet resources;
        const TriggerPinHandle pin = resources.add(lines_.createByLineId(externalLine, line, status));
        pin->setAnyPolarity();
        resources.reserve(status);
        const EventHandle event = resources.add(lines_.events.createExclusiveEvent(pin));
        resources.reserve(status);
        if (status.ok()) kernelReserveExtTriggerLine(lines_.device(), line, event->getValue(), status);
        if (status.failed()) return;
        reserved_[line].resources = std::move(resources);
    }
    ++reserved_[line].users;
}

void TriggerLineReservation::releaseTriggerLine(u32 line, Status& status)
{
    if (line >= reserved_.size()) return status.fail(GRABIX_ERROR_BAD_TRIGGER_LINE);
    if (reserved_[line].users != 0 && --reserved_[line].users == 0) releaseLineResources(line, status);
}

void TriggerLineReservation::releaseLineResources(u32 line, Status& status)
{
    runRegardless(status, [&](Status& own) { kernelReleaseExtTriggerLine(lines_.device(), line, own); });
    reserved_[line].resources.clear(status);
}
