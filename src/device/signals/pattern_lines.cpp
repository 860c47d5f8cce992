#include "device/signals/pattern_lines.h"

#include "attributes/attribute.h"
#include "grabix/attributes.h"

namespace {

template <class Matches>
u32 maskOf(const std::array<u32, 8>& states, Matches matches)
{
    u32 mask = 0;
    for (u32 line = 0; line < states.size(); ++line) mask |= u32(matches(states[line])) << line;
    return mask;
}

} // namespace

bool captureFollowsPatternGenerator(const AttributeOwner& unit)
{
    return unit.attributeOrZero<Bool32>(IMG_ATTR_CAPTURE_FOLLOWS_PG) &&
           !unit.attributeOrZero<Bool32>(IMG_ATTR_LINESCAN);
}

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
    return followsOtherSignal(line, status) ? lineUndriven : attributes_.getAttributeU32(firstAttribute + line, status);
}

bool PGLineList::followsOtherSignal(u32 line, Status& status) const
{
    return line < controlLines &&
           attributes_.getAttributeU32(IMG_ATTR_CAMERA_CTRL_0_SOURCE_TYPE + line, status) != defaultControlSource &&
           !attributes_.getAttributeBool32(IMG_ATTR_USE_CC_LINES_DEFAULT_SOURCE, status);
}

void PGLineList::addTransitions(u32 line, Status& status)
{
    u64 ticks = 0;
    for (const u32 duration : attributes_.getAttributePGWaveformVector(IMG_ATTR_PG_LINE0_WAVEFORM + line, status)) {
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
