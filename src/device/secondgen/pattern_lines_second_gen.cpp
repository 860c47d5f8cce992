#include "device/secondgen/pattern_lines_second_gen.h"

#include <algorithm>

#include "device/secondgen/acq_unit_second_gen.h"
#include "device/secondgen/encoder_second_gen.h"
#include "device/signals/signal_ids.h"
#include "grabix/attributes.h"
#include "grabix/signals.h"
#include "platform/memory_block.h"
#include "runtime/steps.h"

namespace {

constexpr u32 undrivenMode = 0, drivenMode = 2; // the modes of a line's pin
constexpr u32 patternCounter = 0, defaultGatePin = 38;
constexpr u32 highestLoad = 0xFFFFFFFF;

} // namespace

struct PGLineListSecondGen::Gate {
    std::optional<KernelSource> source; // empty if the generator doesn't wait for a signal
    bool high = true;
    u32 skipCount = 0;
};

// The kernel driver gets the mode only when the pin is reserved. So to change the mode, this releases the pin and
// reserves it again. It also reserves a pin that has lost its reservation because of an error.
void PGLineListSecondGen::PGLineSecondGen::setPinMode(u32 mode, Status& status)
{
    if (status.failed() || (resources.isReserved() && pin->getPinMode() == mode)) return;
    resources.release(status);
    pin->setPinMode(mode);
    resources.reserve(status);
}

PGLineListSecondGen::PGLineListSecondGen(GrabixAcqUnitSecondGen& unit, Status& status) : PGLineList(unit), unit_(unit)
{
    for (u32 number = 0; number < lines_.size(); ++number) {
        PGLineSecondGen& line = lines_[number];
        line.pin = line.resources.add(unit.board().chip().createPin(number));
        line.setPinMode(undrivenMode, status);
    }
}

PGLineListSecondGen::~PGLineListSecondGen()
{
    Status ignored;
    for (PGLineSecondGen& line : lines_) line.resources.clear(ignored);
}

// ---- The lines at rest --------------------------------------------------------------------------------------------

void PGLineListSecondGen::initialize(Status& status)
{
    if (status.failed()) return;
    readLines(status);
    differential_ = !!unit_.getAttributeBool32(IMG_ATTR_CTRL_LINES_DIFFERENTIAL, status);
    anyLineDriven_ = std::ranges::any_of(idleStates_, [](u32 state) { return state != lineUndriven; });
    bool anyOtherSignal = false;
    for (u32 line = 0; line < controlLines; ++line) anyOtherSignal |= followsOtherSignal(line, status);

    if (status.ok() && !anyLineDriven_ && !anyOtherSignal) disableGenerator(status);
    if (status.ok()) kernelSetPGIdleStateMask(unit_.device(), idleStateMask(), status);
    for (u32 line = 0; line < lines_.size() && status.ok(); ++line) {
        // The order of these requests ensures that the pin and another signal never drive the line at the same time.
        const bool otherSignal = followsOtherSignal(line, status), changes = otherSignal != isInOtherSignalMask(line);
        if (changes) linesWithOtherSignal_ ^= 1u << line;
        if (changes && !otherSignal) kernelSetPGLineMask(unit_.device(), linesWithOtherSignal_, status);
        applyIdleState(line, status);
        if (changes && otherSignal) kernelSetPGLineMask(unit_.device(), linesWithOtherSignal_, status);
    }
    if (status.ok() && isEnabledWhenIdle()) enableGenerator(status);
    if (status.failed()) shutdown(status);
}

void PGLineListSecondGen::shutdown(Status& status)
{
    disableGenerator(status);
    linesWithOtherSignal_ = 0;
    runRegardless(status, [&](Status& own) { kernelSetPGLineMask(unit_.device(), 0, own); });
    for (PGLineSecondGen& line : lines_)
        runRegardless(status, [&](Status& own) { line.setPinMode(undrivenMode, own); });
    runRegardless(status, [&](Status& own) { kernelSetPGIdleStateMask(unit_.device(), 0, own); });
}

void PGLineListSecondGen::applyIdleState(u32 line, Status& status)
{
    lines_[line].setPinMode(idleStates_[line] == lineUndriven ? undrivenMode : drivenMode, status);
}

void PGLineListSecondGen::enableGenerator(Status& status) const
{
    kernelEnablePatternGenerator(unit_.device(), 1, differential_, status);
}

void PGLineListSecondGen::disableGenerator(Status& status) const
{
    runRegardless(status, [&](Status& own) { kernelEnablePatternGenerator(unit_.device(), 0, differential_, own); });
}

// ---- The timing ---------------------------------------------------------------------------------------------------

void PGLineListSecondGen::configure(Status& status)
{
    if (status.failed()) return;
    if (programmed_) stopAndIdleLines(status);
    deallocateResources(status);

    Timing timing;
    const Gate gate = readGate(status);
    timing.captureFollows = !!unit_.getAttributeBool32(IMG_ATTR_CAPTURE_FOLLOWS_PG, status);
    timing.hasInternalGate = timing.captureFollows && gate.source && gate.source->kind == internalSource;
    if (status.ok() && !transitions_.empty()) addCounter(timing, gate, status);
    timing.resources.allocate(status);
    if (status.ok()) timing_ = std::move(timing);
}

void PGLineListSecondGen::deallocateResources(Status& status)
{
    timing_.resources.clear(status);
    timing_ = {};
}

PGLineListSecondGen::Gate PGLineListSecondGen::readGate(Status& status) const
{
    const u32 id = unit_.getAttributeU32(IMG_ATTR_PG_GATE, status);
    const Gate gate{findGateSource(id), unit_.getAttributeU32(IMG_ATTR_PG_GATE_POLARITY, status) == GRABIX_ACTIVE_HIGH,
                    unit_.getAttributeU32(IMG_ATTR_PG_GATE_SKIP_COUNT, status)};
    const bool isReachable = gate.source && gate.source->kind != isoInputSource &&
                             (gate.source->kind != externalSource || gate.source->index < ozuBoardLines);
    if (id != GRABIX_GATE_NONE && !isReachable) status.fail(GRABIX_ERROR_PG_BAD_GATE);
    return gate;
}

void PGLineListSecondGen::addCounter(Timing& timing, const Gate& gate, Status& status) const
{
    // The generator can store its times with 24 bits, or half as many times with 32 bits.
    constexpr u32 shortRange = 0xFFFFFF, mostLongTransitions = 16;
    timing.endTicks =
        std::max(transitions_.rbegin()->first, unit_.getAttributeU32(IMG_ATTR_PG_MIN_WAVEFORM_TICKS, status));
    if (timing.endTicks > shortRange && transitions_.size() > mostLongTransitions)
        return status.fail(GRABIX_ERROR_PG_TRANSITION_LIMIT);
    const bool changesAtOnce = transitions_.contains(1);
    if (changesAtOnce && timing.endTicks == highestLoad) return status.fail(GRABIX_ERROR_OUT_OF_RANGE);

    GrabixBoardSecondGen& board = unit_.board();
    ResourceSet& resources = timing.resources;
    const OzuCounterHandle counter = timing.counter = resources.add(board.chip().createCounter());
    counter->restrictToCounter(patternCounter);
    counter->setConfiguration({
        .gatePolarity = gate.high,
        .mode = unit_.getAttributeU32(IMG_ATTR_PG_MODE, status) == patternPerGateSignal ? ozuOnEachGateEdge : ozuTrain,
        .loadA = 2,
        .loadB = timing.endTicks + changesAtOnce,
        .word11 = 0,
        .word12 = 0,
    });
    if (timing.captureFollows) {
        const OzuPinHandle output = resources.add(board.chip().createPin());
        counter->setOutputPin(output);
        timing.captureEvent = resources.add(board.events().createSharedEvent(output));
    }
    const u32 clock = unit_.getAttributeU32(IMG_ATTR_PG_SOURCE, status);
    counter->setSource(createClock(clock, board.chip(), resources, status), status);
    if (gate.source) counter->setGate(addGate(timing, gate, status), status);
}

ResourceHandle PGLineListSecondGen::addGate(Timing& timing, const Gate& gate, Status& status) const
{
    if (timing.hasInternalGate) return createLogicLevel(gate.high ? ozuHigh : ozuLow);

    GrabixBoardSecondGen& board = unit_.board();
    OzuResourceManager& chip = board.chip();
    ResourceSet& resources = timing.resources;
    const u32 line = gate.source->index;
    ResourceHandle origin;
    switch (gate.source->kind) {
    case internalSource: origin = resources.add(chip.createPin(defaultGatePin)); break;
    case synlinkSource: origin = resources.add(chip.createSynlinkLine(line)); break;
    case encoderSource: origin = useEncoderDivider(board.encoder(), status); break;
    default:
        resources.add(board.lines().createByLineId(externalLine, line, status));
        origin = resources.add(chip.createExtTrig(line));
    }
    if (gate.skipCount == 0) {
        const bool reachesCounter = gate.source->kind == internalSource || gate.source->kind == synlinkSource;
        return reachesCounter ? origin : resources.add(chip.createIntTrig(origin));
    }

    // A second counter passes on only some of the gate signals: it skips `skipCount` of them after each one that it
    // passes on.
    if (gate.skipCount == highestLoad) status.fail(GRABIX_ERROR_OUT_OF_RANGE);
    const OzuIntTrigHandle edges = resources.add(chip.createIntTrig(origin, controlWordFor(gate.high)));
    const OzuCounterHandle skipCounter = timing.skipCounter = resources.add(chip.createCounter());
    skipCounter->setConfiguration({.loadA = 1, .loadB = gate.skipCount + 1, .word10 = 1, .word11 = 0, .word12 = 0});
    skipCounter->setSource(edges, status);
    skipCounter->setGate(edges, status);
    return resources.add(chip.createIntTrig(skipCounter, controlWordFor(gate.high)));
}

// ---- Running ------------------------------------------------------------------------------------------------------

void PGLineListSecondGen::program(Status& status)
{
    if (status.failed()) return;
    timing_.resources.reserve(status);
    if (status.ok()) runRegardless(status, [&](Status& own) { loadWaveform(own); });
    for (u32 line = 0; line < lines_.size(); ++line)
        if (!isInOtherSignalMask(line)) lines_[line].setPinMode(drivenMode, status);
    if (status.ok() && !isEnabledWhenIdle()) enableGenerator(status);
    if (timing_.counter) timing_.counter->arm(status);
    if (timing_.skipCounter) timing_.skipCounter->arm(status);
    programmed_ = true;
    if (status.failed()) stopAndIdleLines(status);
}

// The counter counts down, so the time of a transition is given as the number of ticks that are left until the end.
void PGLineListSecondGen::loadWaveform(Status& status) const
{
    MemoryBlock waveform;
    if (!transitions_.empty()) waveform = MemoryBlock(transitions_.size() * sizeof(PGWaveformEntry));
    auto* entry = static_cast<PGWaveformEntry*>(waveform.data());
    for (const auto& [ticks, lineMask] : transitions_) *entry++ = {lineMask, timing_.endTicks - ticks};
    kernelLoadPGWaveform(unit_.device(), initialStateMask(), waveform.reference(), status);
}

void PGLineListSecondGen::stopAndIdleLines(Status& status)
{
    programmed_ = false;
    if (!isEnabledWhenIdle()) disableGenerator(status);
    for (u32 line = 0; line < lines_.size(); ++line)
        if (!isInOtherSignalMask(line)) runRegardless(status, [&](Status& own) { applyIdleState(line, own); });
    runRegardless(status, [&](Status& own) { kernelLoadPGWaveform(unit_.device(), idleStateMask(), 0, own); });
    timing_.resources.release(status);
}

void PGLineListSecondGen::fillAcquisitionSetup(AcquisitionSetupRecord& setup) const
{
    if (!timing_.captureFollows) return;
    setup.patternCapture = {.follows = 1, .hasInternalGate = timing_.hasInternalGate};
    if (!timing_.captureEvent) return;
    setup.patternCapture.eventSlot = timing_.captureEvent->getValue();
    setup.patternCapture.counter = timing_.counter->getValue();
    setup.patternCapture.secondRange = timing_.captureEvent->isSecondRange();
}
