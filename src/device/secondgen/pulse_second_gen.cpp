#include "device/secondgen/pulse_second_gen.h"

#include "device/secondgen/board_second_gen.h"
#include "device/secondgen/encoder_second_gen.h"
#include "device/signals/signal_ids.h"
#include "grabix/signals.h"

OzuBasedPulseImp::OzuBasedPulseImp(GrabixBoardSecondGen& board, const PulseParameters& pulse, Status& status)
    : board_(board), pulse_(pulse), counter_(board.chip().createCounter())
{
    constexpr u32 fewestTicks = 2;
    if (pulse.delay < fewestTicks || pulse.width < fewestTicks) status.fail(GRABIX_ERROR_OUT_OF_RANGE);
    if (status.failed()) return;
    connectOutput(status);
    counter_->setGate(createGate(status), status);
    counter_->setSource(createSource(status), status);
    counter_->setConfiguration(configuration());
    resources_.add(counter_);
    resources_.reserve(status);
    if (!isGatedBy(GRABIX_ACQUISITION_STARTED) && !isGatedBy(GRABIX_ACQUISITION_DONE)) counter_->arm(status);
}

void OzuBasedPulseImp::onAcquisitionStart(Status& status)
{
    if (isGatedBy(GRABIX_ACQUISITION_STARTED)) startForAcquisition(status);
}

void OzuBasedPulseImp::onAcquisitionStop(Status& status)
{
    if (isGatedBy(GRABIX_ACQUISITION_DONE)) startForAcquisition(status);
}

void OzuBasedPulseImp::connectOutput(Status& status)
{
    const u32 lineKind = toLineKind(pulse_.output.type, status);
    const TriggerPinHandle line = resources_.add(board_.lines().createByLineId(lineKind, pulse_.output.line, status));
    line->setDriveSource(counter_, status);
    line->setPolarity(pulse_.output.high);
    if (lineKind != synlinkLine) counter_->setOutputPin(resources_.add(board_.chip().createPin()));
}

// Returns nullptr if the counter starts as soon as it is armed.
ResourceHandle OzuBasedPulseImp::createGate(Status& status)
{
    OzuResourceManager& chip = board_.chip();
    const u32 line = pulse_.gate.line;
    switch (pulse_.gate.type) {
    case GRABIX_SIGNAL_SYNLINK: return resources_.add(chip.createIntTrig(resources_.add(chip.createSynlinkLine(line))));
    case GRABIX_SIGNAL_EXTERNAL:
        return routeToPin(resources_.add(board_.lines().createByLineId(externalLine, line, status)));
    case GRABIX_SIGNAL_STATUS: {
        const u32 signal = findStatusSource(line).value().internalSignal;
        return signal == alwaysLowSignal ? nullptr : routeToPin(createSignal(signal));
    }
    default: status.fail(GRABIX_ERROR_BAD_PULSE_GATE); return nullptr;
    }
}

// Routes a signal from outside the timing chip to one of the chip's pins, through an event slot.
ResourceHandle OzuBasedPulseImp::routeToPin(ResourceHandle signal)
{
    const OzuPinHandle pin = resources_.add(board_.chip().createPin());
    resources_.add(board_.events().createSharedEvent(std::move(signal), pin));
    return pin;
}

ResourceHandle OzuBasedPulseImp::createSource(Status& status)
{
    if (pulse_.timebase != GRABIX_TIMEBASE_SCALED_ENCODER)
        return createClock(pulse_.timebase, board_.chip(), resources_, status);
    return resources_.add(board_.chip().createIntTrig(useEncoderDivider(board_.encoder(), status)));
}

// GRABIX_FRAME_DONE is the end of the signal that begins with GRABIX_FRAME_START, so it inverts the gate's polarity.
OzuCounterConfiguration OzuBasedPulseImp::configuration() const
{
    return {.gatePolarity = isGatedBy(GRABIX_AT_ONCE) || pulse_.gate.high != isGatedBy(GRABIX_FRAME_DONE),
            .outputPolarity = pulse_.output.high,
            .mode = pulse_.mode == GRABIX_PULSE_TRAIN    ? ozuTrain
                    : pulse_.mode == GRABIX_PULSE_SINGLE ? ozuOnce
                                                         : ozuOnEachGateEdge,
            .loadA = pulse_.delay,
            .loadB = pulse_.width};
}

bool OzuBasedPulseImp::isGatedBy(u32 statusSignal) const
{
    return pulse_.gate.type == GRABIX_SIGNAL_STATUS && pulse_.gate.line == statusSignal;
}

// Starts the pulse when an acquisition starts or ends. Only a pulse with GRABIX_PULSE_EACH_EDGE is started more than
// once. A start that failed doesn't count.
void OzuBasedPulseImp::startForAcquisition(Status& status)
{
    if (wasStarted_ && pulse_.mode != GRABIX_PULSE_EACH_EDGE) return;
    counter_->configure(status);
    counter_->arm(status);
    wasStarted_ = status.ok();
}
