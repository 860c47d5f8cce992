#include "device/signals/acquisition_triggers.h"

#include <algorithm>

#include "device/signals/encoder_control.h"
#include "device/signals/pattern_lines.h"
#include "device/signals/signal_ids.h"
#include "device/unit/acq_unit.h"
#include "grabix/attributes.h"

namespace {

constexpr double ticksPerMillisecond = 50000;

double delayTicks(const TriggerSettings& settings)
{
    return settings.delayKind == delayInEncoderSteps ? settings.delay : settings.delay * ticksPerMillisecond;
}

} // namespace

void AcquisitionTrigger::checkLineAndDelay(Status& status) const
{
    GrabixBoard& board = unit_.board();
    const u32 capabilities = board.getAttributeU32(IMG_ATTR_EXTENDED_IO_CAPABILITIES, status);
    const bool lineExists = settings.lineKind == softwareLine
                                ? (capabilities & hasSoftwareTrigger) != 0
                                : board.isValidTriggerLine(settings.lineKind, settings.line);
    if (!lineExists) return status.fail(GRABIX_ERROR_BAD_TRIGGER_LINE);
    if (settings.delay == 0) return;
    if (!(capabilities & canDelayTriggers)) return status.fail(GRABIX_ERROR_BAD_TRIGGER_DELAY);
    if (settings.delayKind == delayInEncoderSteps && !board.encoder().hasEncoder(unit_.getChannel()))
        status.fail(GRABIX_ERROR_NO_ENCODER);
}

// ---- Third generation ---------------------------------------------------------------------------------------------

AcquisitionTriggerThirdGen::~AcquisitionTriggerThirdGen()
{
    unprogram();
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
        .postTriggerBuffers = unit_.tryAttribute<u32>(IMG_ATTR_NUM_POST_TRIGGER_BUFFERS),
        .delayTicks = ticks,
        .delayClock = ticks != 0 && settings.delayKind != delayInMilliseconds ? encoderClock : tickClock,
    };
}

void AcquisitionTriggerThirdGen::acquire(Status& status)
{
    checkLineAndDelay(status);
    if (status.failed()) return;
    if (settings.action == TriggerAction::endOfAcquisition && unit_.getAttributeBool32(IMG_ATTR_LINESCAN, status))
        return status.fail(GRABIX_ERROR_BAD_TRIGGER_ACTION);
    const bool isInput =
        settings.lineKind == softwareLine ? settings.line == 0 : findSourceKind(settings.lineKind).has_value();
    if (!isInput) return status.fail(GRABIX_ERROR_BAD_TRIGGER_LINE);
    if (settings.delay == 0) return;

    const bool knownKind = settings.delayKind == delayInEncoderSteps || settings.delayKind == delayInMilliseconds;
    const double ticks = delayTicks(settings);
    const bool fits = ticks > 0 && ticks < 4294967296.0; // not so for what isn't a number
    if (settings.action != TriggerAction::buffer || !knownKind || !fits) status.fail(GRABIX_ERROR_BAD_TRIGGER_DELAY);
}

u32 AcquisitionTriggerThirdGen::engineInput() const
{
    switch (settings.action) {
    case TriggerAction::startOfAcquisition: return 0;
    case TriggerAction::bufferList: return 1;
    case TriggerAction::buffer: return unit_.tryAttribute<Bool32>(IMG_ATTR_VHA_MODE) ? 3 : 1;
    default: return 2; // the end of the acquisition
    }
}

void AcquisitionTriggerThirdGen::program(Status& status)
{
    // A software trigger comes through the kernel driver and has no line to connect.
    const std::optional<u32> source = findSourceKind(settings.lineKind);
    if (status.failed() || !source) return;
    const u32 input = engineInput();
    kernelConfigureTrigger(unit_.device(), unit_.getChannel(), acquisitionEngine, input, 1, *source, settings.line,
                           !settings.high, 0, 0, status);
    if (status.ok()) connectedInput_ = input;
}

void AcquisitionTriggerThirdGen::unprogram()
{
    if (!connectedInput_) return;
    Status dropped;
    kernelConfigureTrigger(unit_.device(), unit_.getChannel(), acquisitionEngine, *connectedInput_, 0, 0, 0, 0, 0, 0,
                           dropped);
    connectedInput_.reset();
}

// ---- The list of a unit -------------------------------------------------------------------------------------------

AcquisitionTriggerList::AcquisitionTriggerList(GrabixAcqUnit& unit, std::unique_ptr<AcquisitionTrigger> prototype)
    : unit_(unit), prototype_(std::move(prototype))
{
}

AcquisitionTriggerList::~AcquisitionTriggerList()
{
    clearAll();
}

void AcquisitionTriggerList::configure(const TriggerSettings& settings, Status& status)
{
    if (status.failed()) return;
    if (settings.action < TriggerAction::startOfAcquisition || settings.action > TriggerAction::endOfAcquisition)
        return status.fail(GRABIX_ERROR_BAD_TRIGGER_ACTION);
    if (captureFollowsPatternGenerator(unit_)) {
        const u32 gate = lookupTriggerLineSignal(settings.lineKind, settings.line, status);
        if (status.failed()) return;
        unit_.setAttributeU32(IMG_ATTR_PG_GATE, gate, status);
        unit_.setAttributeU32(IMG_ATTR_PG_GATE_POLARITY, settings.high ? GRABIX_ACTIVE_HIGH : GRABIX_ACTIVE_LOW,
                              status);
        if (status.failed()) return;
    }

    std::unique_ptr<AcquisitionTrigger> trigger = prototype_->clone();
    trigger->settings = settings;
    const auto replaced = std::find_if(triggers_.begin(), triggers_.end(), [&](const auto& other) {
        const TriggerSettings& held = other->settings;
        return (held.lineKind == settings.lineKind && held.line == settings.line) || held.action == settings.action;
    });
    if (replaced != triggers_.end()) triggers_.erase(replaced);
    triggers_.push_back(std::move(trigger));
}

void AcquisitionTriggerList::clear(u32 lineKind, u32 line)
{
    const auto cleared = std::find_if(triggers_.begin(), triggers_.end(), [=](const auto& trigger) {
        return trigger->settings.lineKind == lineKind && trigger->settings.line == line;
    });
    if (cleared != triggers_.end()) triggers_.erase(cleared);
    if (!triggers_.empty() || !captureFollowsPatternGenerator(unit_)) return;
    Status dropped;
    unit_.setAttributeU32(IMG_ATTR_PG_GATE, GRABIX_GATE_DEFAULT, dropped);
    unit_.setAttributeU32(IMG_ATTR_PG_GATE_POLARITY, GRABIX_ACTIVE_HIGH, dropped);
}

void AcquisitionTriggerList::clearAll()
{
    while (!triggers_.empty()) clear(triggers_.front()->settings.lineKind, triggers_.front()->settings.line);
}

void AcquisitionTriggerList::acquireAll(Status& status)
{
    if (status.failed()) return;
    for (const auto& trigger : triggers_)
        if (status.ok()) trigger->acquire(status);
    if (status.failed()) releaseAll();
}

void AcquisitionTriggerList::releaseAll()
{
    std::for_each(triggers_.rbegin(), triggers_.rend(), [](const auto& trigger) { trigger->release(); });
}

void AcquisitionTriggerList::programAll(Status& status)
{
    if (status.failed()) return;
    for (const auto& trigger : triggers_)
        if (status.ok()) trigger->program(status);
    if (status.failed()) unprogramAll();
}

void AcquisitionTriggerList::unprogramAll()
{
    std::for_each(triggers_.rbegin(), triggers_.rend(), [](const auto& trigger) { trigger->unprogram(); });
}

void AcquisitionTriggerList::exportRecords(AcquisitionTriggerRecord* records, Status& status) const
{
    for (const auto& trigger : triggers_) *records++ = trigger->describe(status);
}

const TriggerSettings* AcquisitionTriggerList::getByAction(TriggerAction action) const
{
    for (const auto& trigger : triggers_)
        if (trigger->settings.action == action) return &trigger->settings;
    return nullptr;
}
