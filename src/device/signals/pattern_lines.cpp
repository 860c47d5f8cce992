#include "device/signals/pattern_lines.h"

#include <algorithm>
#include <cstring>

#include "device/signals/encoder_control.h"
#include "device/signals/signal_ids.h"
#include "device/unit/acq_unit.h"
#include "grabix/attributes.h"
#include "grabix/signals.h"
#include "platform/memory_block.h"

namespace {

constexpr u32 controlLines = 4;

template <class Matches>
u32 maskOf(const std::array<u32, 8>& states, Matches matches)
{
    u32 mask = 0;
    for (u32 line = 0; line < states.size(); ++line) mask |= u32(matches(states[line])) << line;
    return mask;
}

u32 controlLineSource(u32 type)
{
    switch (type) {
    case defaultControlSource: return levelSource;
    case GRABIX_SIGNAL_EXTERNAL: return externalSource;
    case GRABIX_SIGNAL_SYNLINK: return synlinkSource;
    case GRABIX_SIGNAL_ISO_INPUT: return isoInputSource;
    default: return internalSource;
    }
}

} // namespace

bool captureFollowsPatternGenerator(const GrabixAcqUnit& unit)
{
    return unit.tryAttribute<Bool32>(IMG_ATTR_CAPTURE_FOLLOWS_PG) && !unit.tryAttribute<Bool32>(IMG_ATTR_LINESCAN);
}

// ---- Common to all generations ------------------------------------------------------------------------------------

void PGLineList::readLines(Status& status)
{
    transitions_.clear();
    for (u32 line = 0; line < initialStates_.size(); ++line) {
        initialStates_[line] = lineState(line, IMG_ATTR_PG_LINE0_INITIAL_STATE, status);
        idleStates_[line] = lineState(line, IMG_ATTR_PG_LINE0_IDLE_STATE, status);
        addTransitions(line, status);
    }
}

u32 PGLineList::lineState(u32 line, u32 firstAttribute, Status& status) const
{
    return hasOwnSource(line, status) ? lineUndriven : unit_.getAttributeU32(firstAttribute + line, status);
}

bool PGLineList::hasOwnSource(u32 line, Status& status) const
{
    return line < controlLines &&
           unit_.getAttributeU32(IMG_ATTR_CAMERA_CTRL_0_SOURCE_TYPE + line, status) != defaultControlSource &&
           !unit_.getAttributeBool32(IMG_ATTR_USE_CC_LINES_DEFAULT_SOURCE, status);
}

void PGLineList::addTransitions(u32 line, Status& status)
{
    u64 ticks = 0;
    for (const u32 duration : unit_.getAttributePGWaveformVector(IMG_ATTR_PG_LINE0_WAVEFORM + line, status)) {
        if (duration == 0) return;
        ticks += duration;
        if (ticks > 0xFFFFFFFF) return status.fail(GRABIX_ERROR_OUT_OF_RANGE);
        transitions_[static_cast<u32>(ticks)] |= 1u << line;
    }
}

u32 PGLineList::initialStateMask() const
{
    return maskOf(initialStates_, [](u32 state) { return state == lineHigh; });
}

u32 PGLineList::idleStateMask() const
{
    return maskOf(idleStates_, [](u32 state) { return state == lineHigh || state == lineUndriven; });
}

// ---- Third generation ---------------------------------------------------------------------------------------------

void PGLineListThirdGen::setInitialStates(Status& status)
{
    if (status.failed()) return;
    readLines(status);
    setControlLines(status);
    if (status.ok()) {
        const u32 channel = unit_.getChannel();
        kernelSetPGIdleStateMaskThirdGen(unit_.device(), channel, idleStateMask(), status);
        kernelArmPGWaveformThirdGen(unit_.device(), channel, 1, &setup_, status);
        kernelEnablePatternGeneratorThirdGen(unit_.device(), channel, 1, status);
    }
    if (status.failed()) shutdown(status);
}

void PGLineListThirdGen::setControlLines(Status& status)
{
    const bool defaultSources = bool(unit_.getAttributeBool32(IMG_ATTR_USE_CC_LINES_DEFAULT_SOURCE, status));
    for (u32 line = 0; line < controlLines; ++line) {
        PGSetupBlock::ControlLine& control = setup_.controlLines[line];
        if (defaultSources) {
            control = {levelSource, line};
        } else {
            const u32 type = unit_.getAttributeU32(IMG_ATTR_CAMERA_CTRL_0_SOURCE_TYPE + line, status);
            const u32 index = unit_.getAttributeU32(IMG_ATTR_CAMERA_CTRL_0_SOURCE_IDENTIFIER + line, status);
            control = {controlLineSource(type), index};
        }
    }
}

void PGLineListThirdGen::program(Status& status)
{
    if (status.failed()) return;
    setup_.nonContinuous = unit_.getAttributeU32(IMG_ATTR_PG_MODE, status) != continuousPattern;
    setup_.initialStateMask = initialStateMask();
    setup_.skipCount = unit_.getAttributeU32(IMG_ATTR_PG_GATE_SKIP_COUNT, status);
    setGate(status);

    const std::vector<PGWaveformEntry> entries =
        makeWaveformThirdGen(transitions_, unit_.getAttributeU32(IMG_ATTR_PG_MIN_WAVEFORM_TICKS, status));
    MemoryBlock waveform;
    if (!entries.empty()) {
        const u64 size = entries.size() * sizeof(PGWaveformEntry);
        waveform = MemoryBlock(size);
        std::memcpy(waveform.data(), entries.data(), size);
    }
    setup_.waveform = waveform.reference();
    kernelLoadPGWaveformThirdGen(unit_.device(), unit_.getChannel(), 1, &setup_, status);
    setup_.waveform = 0;
    if (status.failed()) unprogram(status);
}

void PGLineListThirdGen::setGate(Status& status)
{
    KernelSource gate;
    if (captureFollowsPatternGenerator(unit_)) {
        gate = *findGateSource(GRABIX_GATE_DEFAULT);
        setup_.gatePolarity = 1;
    } else {
        gate = findGateSource(unit_.getAttributeU32(IMG_ATTR_PG_GATE, status)).value_or(KernelSource());
        if (gate.kind == encoderSource) gate = unit_.board().encoder().useScaledEncoder(unit_.getChannel(), status);
        setup_.gatePolarity = unit_.getAttributeU32(IMG_ATTR_PG_GATE_POLARITY, status) == GRABIX_ACTIVE_HIGH;
    }
    setup_.gateKind = gate.kind;
    setup_.gateIndex = gate.index;
}

// Every step has a status of its own: one that fails must not keep the others from running.

void PGLineListThirdGen::unprogram(Status& status)
{
    Status unloaded, idle;
    kernelLoadPGWaveformThirdGen(unit_.device(), unit_.getChannel(), 0, &setup_, unloaded);
    kernelSetPGIdleStateMaskThirdGen(unit_.device(), unit_.getChannel(), idleStateMask(), idle);
    status.merge(unloaded);
    status.merge(idle);
}

void PGLineListThirdGen::shutdown(Status& status)
{
    Status disabled, disarmed, idle;
    kernelEnablePatternGeneratorThirdGen(unit_.device(), unit_.getChannel(), 0, disabled);
    kernelArmPGWaveformThirdGen(unit_.device(), unit_.getChannel(), 0, &setup_, disarmed);
    kernelSetPGIdleStateMaskThirdGen(unit_.device(), unit_.getChannel(), 0, idle);
    for (const Status& step : {disabled, disarmed, idle}) status.merge(step);
}

std::vector<PGWaveformEntry> makeWaveformThirdGen(const PGTransitions& transitions, u32 minimumTicks)
{
    if (transitions.empty()) return {};
    constexpr u32 shortRange = 0xFFFFFF, longRange = 0xFFFFFFFF;
    const u32 lastTicks = transitions.rbegin()->first;
    const u32 end = std::max(lastTicks, minimumTicks) > shortRange ? longRange : shortRange;

    std::vector<PGWaveformEntry> entries;
    for (const auto& [ticks, lineMask] : transitions) entries.push_back({lineMask, end - ticks + 1});
    if (lastTicks < minimumTicks) entries.push_back({0, end - minimumTicks + 1});
    return entries;
}
