#include "camerafile/description/pg_action.h"

#include <utility>

#include "attributes/attribute.h"
#include "camerafile/description/attribute_tree.h"
#include "device/signals/pattern_lines.h"
#include "device/unit/acq_unit.h"
#include "grabix/attributes.h"

namespace camerafile {

namespace {

// Sets the attribute if there is a value and no earlier error. Without the check, some attributes would be set even
// after an error.
template <class T>
void setIfPresent(GrabixAcqUnit& unit, u32 attribute, const std::optional<T>& value, Status& status)
{
    if (value && status.ok()) setAttributeValue(unit, attribute, *value, status);
}

WaveformVector computeWaveform(const PGActionLine& line, const CameraAttributeTree& attributes, Status& status)
{
    WaveformVector waveform{};
    if (line.expressions.size() > waveform.size()) status.fail(GRABIX_ERROR_PG_TRANSITION_LIMIT);
    for (std::size_t i = 0; i < line.expressions.size() && status.ok(); ++i)
        waveform[i] = line.expressions[i].evaluate(attributes, status);
    return waveform;
}

} // namespace

u32 PGTerm::getValue(const CameraAttributeTree& attributes, Status& status) const
{
    const std::string* name = std::get_if<std::string>(&operand);
    return name ? attributes.getInteger(*name, status) : std::get<u32>(operand);
}

u32 PGDurationExpression::evaluate(const CameraAttributeTree& attributes, Status& status) const
{
    u32 result = 0;
    for (const PGTerm& term : terms) {
        const u32 value = term.getValue(attributes, status);
        switch (term.op) {
        case PGOperator::plus: result += value; break;
        case PGOperator::minus: result -= value; break;
        case PGOperator::multiplies: result *= value; break;
        case PGOperator::divides:
            if (value == 0) status.fail(GRABIX_ERROR_PG_INVALID);
            result = value == 0 ? 0 : result / value;
            break;
        }
    }
    return result;
}

u32 PGActionLine::getInitialState() const
{
    return initialState.value_or(lineLow);
}

u32 PGActionLine::getIdleState() const
{
    return idleState.value_or(lineUndriven);
}

std::vector<u32> CameraActionPG::getCtrlLinesInAction() const
{
    std::vector<u32> numbers;
    for (u32 n = 0; n < lineCount; ++n)
        if (lines[n].initialState) numbers.push_back(n);
    return numbers;
}

void CameraActionPG::runAtInitialize(const ActionContext& context, Status& status)
{
    GrabixAcqUnit& unit = context.unit;
    if (!std::exchange(programmedOnce_.value, true)) {
        setIfPresent(unit, IMG_ATTR_PG_MODE, mode, status);
        setIfPresent(unit, IMG_ATTR_PG_GATE, gate, status);
        setIfPresent(unit, IMG_ATTR_PG_GATE_POLARITY, gatePolarity, status);
    }
    setIfPresent(unit, IMG_ATTR_PG_SOURCE, source, status);
    setIfPresent<Bool32>(unit, IMG_ATTR_CAPTURE_FOLLOWS_PG, captureFollowsPG, status);
    setIfPresent(unit, IMG_ATTR_VENABLE_GATING_MODE, pulseMode, status);
    if (minWaveformTicksSet) setIfPresent<u32>(unit, IMG_ATTR_PG_MIN_WAVEFORM_TICKS, minWaveformTicks, status);

    for (u32 n = 0; n < lineCount; ++n) {
        const PGActionLine& line = lines[n];
        setIfPresent(unit, IMG_ATTR_PG_LINE0_IDLE_STATE + n, line.idleState, status);
        if (!line.initialState) continue;
        const WaveformVector waveform = computeWaveform(line, context.attributes, status);
        setIfPresent<WaveformVector>(unit, IMG_ATTR_PG_LINE0_WAVEFORM + n, waveform, status);
        setIfPresent(unit, IMG_ATTR_PG_LINE0_INITIAL_STATE + n, line.initialState, status);
    }
}

} // namespace camerafile
