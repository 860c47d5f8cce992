// The pattern generator: what starts it, its clock, and the waveform and levels of its eight lines.
#include "grabix/signals.h"
#include "registry/managers/serial_pattern_encoder_managers.h"
#include "registry/rows/unit_rows.h"

namespace {

// The signals that can start the pattern generator of a model.
auto gate(bool encoder, u32 externalLines, u32 isoInputs)
{
    EqualToListElement allowed({GRABIX_GATE_NONE, GRABIX_GATE_DEFAULT}, GRABIX_ERROR_PG_BAD_GATE);
    const auto allow = [&allowed](u32 first, u32 count) {
        for (u32 i = 0; i < count; ++i) allowed.values.push_back(first + i);
    };
    allow(GRABIX_GATE_SCALED_ENCODER, encoder);
    allow(GRABIX_GATE_EXTERNAL_LINE, externalLines);
    allow(GRABIX_GATE_SYNLINK_LINE, 7);
    allow(GRABIX_GATE_ISO_INPUT_LINE, isoInputs);
    return Simple(u32(GRABIX_GATE_DEFAULT), allowed);
}

AttributeRegistryRecord waveform(AttributeName name, const char* displayName)
{
    return attribute(name, displayName, 8, always, untilArmed, {on(withPatternGenerator, PGWaveform())});
}

AttributeRegistryRecord lineState(AttributeName name, const char* displayName, u32 initially, i32 error)
{
    return attribute(name, displayName, 8, always, untilArmed,
                     {on(withPatternGenerator, Simple(initially, InRange<u32>(lineHigh, lineUndriven, error)))});
}

AttributeRegistryRecord initialState(AttributeName name, const char* displayName)
{
    return lineState(name, displayName, lineLow, GRABIX_ERROR_PG_BAD_INITIAL_STATE);
}

AttributeRegistryRecord idleState(AttributeName name, const char* displayName)
{
    return lineState(name, displayName, lineUndriven, GRABIX_ERROR_PG_BAD_IDLE_STATE);
}

} // namespace

AttributeRows patternGenerationRows()
{
    return {
        attribute(ID(IMG_ATTR_PG_MODE), "Pattern Generation Mode", 8, always, untilArmed,
                  {on(withPatternGenerator, Simple(u32(patternPerGateSignal), ValidPGMode()))}),
        attribute(ID(IMG_ATTR_PG_SOURCE), "Pattern Generation Source", 8, always, untilArmed,
                  {on(group1, Simple(1u, InRange(1u, 3u, GRABIX_ERROR_PG_BAD_SOURCE))),
                   on(thirdGenGrabbers, only(2u, GRABIX_ERROR_PG_BAD_SOURCE))}),
        attribute(ID(IMG_ATTR_PG_MIN_WAVEFORM_TICKS), "Pattern Generation Minimum Waveform Ticks", 8, always, stateOpen,
                  {on(withPatternGenerator, Simple(0u))}),

        attribute(ID(IMG_ATTR_PG_GATE), "Pattern Generation Gate", 8, always, untilArmed,
                  {on(group1 & ~Kimro, gate(false, 4, 0)), on(Kimro, gate(true, 4, 0)),
                   on(thirdGenGrabbers, gate(true, 9, 3))}),
        attribute(ID(IMG_ATTR_PG_GATE_POLARITY), "Pattern Generation Gate Polarity", 8, always, untilArmed,
                  {on(withPatternGenerator, Simple(0u, InRange(0u, 1u, GRABIX_ERROR_PG_BAD_GATE_POLARITY)))}),
        attribute(ID(IMG_ATTR_PG_GATE_SKIP_COUNT), "Pattern Generation Gate Skip Count", 8, always, untilArmed,
                  {on(withPatternGenerator, Simple(0u))}),

        // If this is true, the pattern generator determines when images are acquired, and the triggers of the
        // acquisition start the generator. But with a line-scan camera, IMG_ATTR_PG_GATE determines what starts it.
        attribute(ID(IMG_ATTR_CAPTURE_FOLLOWS_PG), "Capture Follows Pattern Generation", 8, always, stateOpen,
                  {on(group1, Simple(false, CaptureFollowsPG())), on(thirdGenGrabbers, Simple(true))}),
        // If this is true, the generator continues to run between acquisitions.
        attribute(ID(IMG_ATTR_CONTINUOUS_PG), "Continuous Pattern Generation", 8, always, stateOpen,
                  {on(group1Analog, Simple(false))}),

        // The number of clock ticks before each change of the line's level. The first 0 ends the list.
        waveform(ID(IMG_ATTR_PG_LINE0_WAVEFORM), "Pattern Generation Line 0 Waveform"),
        waveform(ID(IMG_ATTR_PG_LINE1_WAVEFORM), "Pattern Generation Line 1 Waveform"),
        waveform(ID(IMG_ATTR_PG_LINE2_WAVEFORM), "Pattern Generation Line 2 Waveform"),
        waveform(ID(IMG_ATTR_PG_LINE3_WAVEFORM), "Pattern Generation Line 3 Waveform"),
        waveform(ID(IMG_ATTR_PG_LINE4_WAVEFORM), "Pattern Generation Line 4 Waveform"),
        waveform(ID(IMG_ATTR_PG_LINE5_WAVEFORM), "Pattern Generation Line 5 Waveform"),
        waveform(ID(IMG_ATTR_PG_LINE6_WAVEFORM), "Pattern Generation Line 6 Waveform"),
        waveform(ID(IMG_ATTR_PG_LINE7_WAVEFORM), "Pattern Generation Line 7 Waveform"),

        // The level before the waveform starts.
        initialState(ID(IMG_ATTR_PG_LINE0_INITIAL_STATE), "Pattern Generation Line 0 Initial State"),
        initialState(ID(IMG_ATTR_PG_LINE1_INITIAL_STATE), "Pattern Generation Line 1 Initial State"),
        initialState(ID(IMG_ATTR_PG_LINE2_INITIAL_STATE), "Pattern Generation Line 2 Initial State"),
        initialState(ID(IMG_ATTR_PG_LINE3_INITIAL_STATE), "Pattern Generation Line 3 Initial State"),
        initialState(ID(IMG_ATTR_PG_LINE4_INITIAL_STATE), "Pattern Generation Line 4 Initial State"),
        initialState(ID(IMG_ATTR_PG_LINE5_INITIAL_STATE), "Pattern Generation Line 5 Initial State"),
        initialState(ID(IMG_ATTR_PG_LINE6_INITIAL_STATE), "Pattern Generation Line 6 Initial State"),
        initialState(ID(IMG_ATTR_PG_LINE7_INITIAL_STATE), "Pattern Generation Line 7 Initial State"),

        // The level while the generator isn't running.
        idleState(ID(IMG_ATTR_PG_LINE0_IDLE_STATE), "Pattern Generation Line 0 Idle State"),
        idleState(ID(IMG_ATTR_PG_LINE1_IDLE_STATE), "Pattern Generation Line 1 Idle State"),
        idleState(ID(IMG_ATTR_PG_LINE2_IDLE_STATE), "Pattern Generation Line 2 Idle State"),
        idleState(ID(IMG_ATTR_PG_LINE3_IDLE_STATE), "Pattern Generation Line 3 Idle State"),
        idleState(ID(IMG_ATTR_PG_LINE4_IDLE_STATE), "Pattern Generation Line 4 Idle State"),
        idleState(ID(IMG_ATTR_PG_LINE5_IDLE_STATE), "Pattern Generation Line 5 Idle State"),
        idleState(ID(IMG_ATTR_PG_LINE6_IDLE_STATE), "Pattern Generation Line 6 Idle State"),
        idleState(ID(IMG_ATTR_PG_LINE7_IDLE_STATE), "Pattern Generation Line 7 Idle State"),
    };
}
