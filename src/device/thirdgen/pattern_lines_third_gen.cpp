#include "device/thirdgen/pattern_lines_third_gen.h"

#include <algorithm>
#include <cstring>

#include "device/signals/encoder_control.h"
#include "device/signals/signal_ids.h"
#include "device/unit/acq_unit.h"
#include "grabix/attributes.h"
#include "grabix/signals.h"
#include "platform/memory_block.h"
#include "runtime/steps.h"

namespace {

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

PGLineListThirdGen::PGLineListThirdGen(GrabixAcqUnit& unit) : PGLineList(unit), unit_(unit) {}

void PGLineListThirdGen::initialize(Status& status)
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
    setup_.repeatsWaveform = unit_.getAttributeU32(IMG_ATTR_PG_MODE, status) != patternPerGateSignal;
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

void PGLineListThirdGen::unprogram(Status& status)
{
    const u32 device = unit_.device(), channel = unit_.getChannel();
    runRegardless(status, [&](Status& own) { kernelLoadPGWaveformThirdGen(device, channel, 0, &setup_, own); });
    runRegardless(status,
                  [&](Status& own) { kernelSetPGIdleStateMaskThirdGen(device, channel, idleStateMask(), own); });
}

void PGLineListThirdGen::shutdown(Status& status)
{
    const u32 device = unit_.device(), channel = unit_.getChannel();
    runRegardless(status, [&](Status& own) { kernelEnablePatternGeneratorThirdGen(device, channel, 0, own); });
    runRegardless(status, [&](Status& own) { kernelArmPGWaveformThirdGen(device, channel, 0, &setup_, own); });
    runRegardless(status, [&](Status& own) { kernelSetPGIdleStateMaskThirdGen(device, channel, 0, own); });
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
