#include "device/thirdgen/acquisition_trigger_third_gen.h"

#include "attributes/attribute.h"
#include "device/signals/signal_ids.h"
#include "device/unit/acq_unit.h"
#include "grabix/attributes.h"
#include "runtime/steps.h"

namespace {

constexpr double ticksPerMillisecond = 50000;

double delayTicks(const TriggerSettings& settings)
{
    return settings.delayKind == delayInEncoderSteps ? settings.delay : settings.delay * ticksPerMillisecond;
}

} // namespace

AcquisitionTriggerThirdGen::~AcquisitionTriggerThirdGen()
{
    Status ignored;
    unprogram(ignored);
}

std::unique_ptr<AcquisitionTrigger> AcquisitionTriggerThirdGen::clone() const
{
    auto copy = std::make_unique<AcquisitionTriggerThirdGen>(unit_);
    copy->settings = settings;
    return copy;
}

AcquisitionTriggerRecord AcquisitionTriggerThirdGen::describe(Status&) const
{
    const u32 ticks = toU32(delayTicks(settings));
    return {
        .lineType = settings.lineKind,
        .line = settings.line,
        .polarity = settings.high,
        .action = static_cast<u32>(settings.action),
        .postTriggerBuffers = unit_.attributeOrZero<u32>(IMG_ATTR_NUM_POST_TRIGGER_BUFFERS),
        .delayTicks = ticks,
        .delayClock = ticks != 0 && settings.delayKind != delayInMilliseconds ? encoderClock : tickClock,
    };
}

void AcquisitionTriggerThirdGen::acquire(Status& status)
{
    unit_.board().checkTriggerLineAndDelay(unit_.getChannel(), settings, status);
    if (status.failed()) return;
    if (settings.action == TriggerAction::endOfAcquisition && unit_.getAttributeBool32(IMG_ATTR_LINESCAN, status))
        return status.fail(GRABIX_ERROR_BAD_TRIGGER_ACTION);
    const bool isInput =
        settings.lineKind == softwareLine ? settings.line == 0 : findSourceKind(settings.lineKind).has_value();
    if (!isInput) return status.fail(GRABIX_ERROR_BAD_TRIGGER_LINE);
    if (settings.delay == 0) return;

    const bool knownKind = settings.delayKind == delayInEncoderSteps || settings.delayKind == delayInMilliseconds;
    const double ticks = delayTicks(settings);
    const bool fits = ticks > 0 && ticks < 4294967296.0; // false for NaN
    if (settings.action != TriggerAction::buffer || !knownKind || !fits) status.fail(GRABIX_ERROR_BAD_TRIGGER_DELAY);
}

u32 AcquisitionTriggerThirdGen::engineInput() const
{
    switch (settings.action) {
    case TriggerAction::startOfAcquisition: return 0;
    case TriggerAction::bufferList: return 1;
    case TriggerAction::buffer: return unit_.attributeOrZero<Bool32>(IMG_ATTR_VHA_MODE) ? 3 : 1;
    default: return 2; // endOfAcquisition
    }
}

void AcquisitionTriggerThirdGen::program(Status& status)
{
    // A software trigger has no line to connect, because it is sent as a kernel request.
    const std::optional<u32> source = findSourceKind(settings.lineKind);
    if (status.failed() || !source) return;
    const u32 input = engineInput();
    kernelConfigureTrigger(unit_.device(), unit_.getChannel(), acquisitionEngine, input, 1, *source, settings.line,
                           !settings.high, 0, 0, status);
    if (status.ok()) connectedInput_ = input;
}

void AcquisitionTriggerThirdGen::unprogram(Status& status)
{
    if (!connectedInput_) return;
    runRegardless(status, [&](Status& own) {
        kernelConfigureTrigger(unit_.device(), unit_.getChannel(), acquisitionEngine, *connectedInput_, 0, 0, 0, 0, 0,
                               0, own);
    });
    connectedInput_.reset();
}
