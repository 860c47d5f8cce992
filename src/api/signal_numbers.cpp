#include "api/signal_numbers.h"

#include "device/signals/signal_ids.h"
#include "device/unit/acq_unit.h"

std::optional<Signal> findLine(i32 constant)
{
    if (constant >= GRABIX_LINE_EXTERNAL_0 && constant <= GRABIX_LINE_EXTERNAL_3)
        return Signal{GRABIX_SIGNAL_EXTERNAL, u32(constant)};
    if (constant >= GRABIX_LINE_SYNLINK_0 && constant <= GRABIX_LINE_SYNLINK_3)
        return Signal{GRABIX_SIGNAL_SYNLINK, u32(constant - GRABIX_LINE_SYNLINK_0)};
    if (constant >= GRABIX_LINE_SYNLINK_4 && constant <= GRABIX_LINE_SYNLINK_6)
        return Signal{GRABIX_SIGNAL_SYNLINK, u32(constant - GRABIX_LINE_SYNLINK_4 + 4)};
    return {};
}

std::optional<Signal> findLineOrStatus(i32 constant)
{
    if (const std::optional<Signal> line = findLine(constant)) return line;
    if (constant < GRABIX_ACQUISITION_DONE || constant > GRABIX_AT_ONCE) return {};
    return Signal{GRABIX_SIGNAL_STATUS, u32(constant)};
}

Signal toLine(i32 constant, Status& status)
{
    if (constant == GRABIX_LINE_NONE) return {noSignal, 0};
    const std::optional<Signal> line = findLine(constant);
    if (!line) status.fail(GRABIX_ERROR_BAD_TRIGGER_LINE);
    return line.value_or(Signal());
}

Signal toWaitSignal(i32 constant, Status& status)
{
    const std::optional<Signal> signal = findLineOrStatus(constant);
    if (!signal) status.fail(GRABIX_ERROR_BAD_WAIT_SIGNAL);
    return signal.value_or(Signal());
}

u32 checkBoardLine(GrabixAcqUnit& unit, const Signal& signal, Status& status)
{
    const u32 lineKind = toLineKind(signal.type, status);
    if (status.ok() && !unit.board().isValidTriggerLine(lineKind, signal.line))
        status.fail(GRABIX_ERROR_BAD_TRIGGER_LINE);
    return lineKind;
}
