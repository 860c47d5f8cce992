// Converts between the constants of grabix/signals.h and the numbers of the component library Actx.
#include "grabix/signal_mappings.h"

#include <algorithm>

#include "api/export_frame.h"
#include "api/signal_numbers.h"

namespace {

constexpr struct {
    u32 actx, action;
} actions[] = {
    {1, GRABIX_TRIGGER_START},
    {8, GRABIX_TRIGGER_START},
    {2, GRABIX_TRIGGER_BUFFER_LIST},
    {7, GRABIX_TRIGGER_BUFFER_LIST},
    {3, GRABIX_TRIGGER_BUFFER},
    {13, GRABIX_TRIGGER_BUFFER},
    {6, GRABIX_TRIGGER_END},
    {16, GRABIX_TRIGGER_END},
    // Compatibility: these rows result in numbers that aren't trigger actions.
    {5, 5},
    {12, 6},
    {11, 7},
    {9, 8},
    {10, 9},
};

// The sources in Actx are numbered from 0: first these events, and then the types of input lines.
constexpr u32 statusSources[] = {GRABIX_ACQUISITION_DONE, GRABIX_FRAME_START,         GRABIX_FRAME_DONE,
                                 GRABIX_BUFFER_DONE,      GRABIX_ACQUISITION_STARTED, GRABIX_AT_ONCE};
constexpr u32 firstLineSource = std::size(statusSources), unknownSource = 16;

bool isInput(u32 type)
{
    return type <= GRABIX_SIGNAL_ISO_INPUT;
}

Signal toSignal(u32 source, u32 line)
{
    if (source < firstLineSource) return {GRABIX_SIGNAL_STATUS, statusSources[source]};
    if (isInput(source - firstLineSource)) return {source - firstLineSource, line};
    return {GRABIX_SIGNAL_STATUS, GRABIX_AT_ONCE};
}

u32 toLineConstant(const Signal& line)
{
    for (i32 constant = GRABIX_LINE_EXTERNAL_0; constant <= GRABIX_LINE_SYNLINK_6; ++constant)
        if (findLine(constant) == line) return constant;
    return GRABIX_LINE_NONE;
}

u32 toConstant(const Signal& signal)
{
    if (signal.type == GRABIX_SIGNAL_ISO_INPUT) return GRABIX_AT_ONCE;
    return signal.type == GRABIX_SIGNAL_STATUS ? signal.line : toLineConstant(signal);
}

u32 toStatusSource(u32 signal)
{
    const u32* const found = std::ranges::find(statusSources, signal);
    return found == std::end(statusSources) ? unknownSource : static_cast<u32>(found - statusSources);
}

} // namespace

EXPORT int32_t imgMapActionActxtoGrabix(uint32_t actxAction, uint32_t* action)
{
    if (!action) return GRABIX_ERROR_NULL_POINTER;
    *action = GRABIX_TRIGGER_OFF;
    for (const auto& row : actions)
        if (row.actx == actxAction) *action = row.action;
    return 0;
}

EXPORT int32_t imgMapSignalLineActxtoGrabix(uint32_t lineType, uint32_t line, uint32_t* constant)
{
    if (!constant) return GRABIX_ERROR_NULL_POINTER;
    *constant = toLineConstant({lineType == GRABIX_SIGNAL_EXTERNAL ? lineType : u32{GRABIX_SIGNAL_SYNLINK}, line});
    return 0;
}

EXPORT int32_t imgMapSignalLineGrabixtoActx(uint32_t constant, uint32_t* line, uint32_t* lineType)
{
    if (!line || !lineType) return GRABIX_ERROR_NULL_POINTER;
    const Signal found = findLine(constant).value_or(Signal());
    *line = found.line;
    *lineType = found.type;
    return 0;
}

EXPORT int32_t imgMapSignalSourceActxtoGrabix(uint32_t source, uint32_t line, uint32_t* constant)
{
    if (!constant) return GRABIX_ERROR_NULL_POINTER;
    *constant = toConstant(toSignal(source, line));
    return 0;
}

EXPORT int32_t imgMapSignalSourceGrabixtoActx(uint32_t constant, uint32_t* line, uint32_t* source)
{
    if (!line || !source) return GRABIX_ERROR_NULL_POINTER;
    const std::optional<Signal> found = findLine(constant);
    if (found) *line = found->line; // Compatibility: for an event, the variable isn't changed
    *source = found ? firstLineSource + found->type : toStatusSource(constant);
    return 0;
}

EXPORT int32_t imgMapNewSignalLineActxtoGrabix(uint32_t lineType, uint32_t line, uint32_t* mappedType,
                                               uint32_t* mappedLine)
{
    if (!mappedType || !mappedLine) return GRABIX_ERROR_NULL_POINTER;
    // Compatibility: for an unknown type, the variable isn't changed.
    if (lineType <= GRABIX_SIGNAL_ISO_OUTPUT) *mappedType = lineType;
    *mappedLine = line;
    return 0;
}

EXPORT int32_t imgMapNewSignalLineGrabixtoActx(uint32_t lineType, uint32_t line, uint32_t* mappedType,
                                               uint32_t* mappedLine)
{
    return imgMapNewSignalLineActxtoGrabix(lineType, line, mappedType, mappedLine);
}

EXPORT int32_t imgMapNewSignalSourceActxtoGrabix(uint32_t source, uint32_t line, uint32_t* type, uint32_t* signal)
{
    if (!type || !signal) return GRABIX_ERROR_NULL_POINTER;
    const Signal mapped = toSignal(source, line);
    *type = mapped.type;
    *signal = mapped.line;
    return 0;
}

EXPORT int32_t imgMapNewSignalSourceGrabixtoActx(uint32_t type, uint32_t signal, uint32_t* source, uint32_t* line)
{
    if (!source || !line) return GRABIX_ERROR_NULL_POINTER;
    if (type == GRABIX_SIGNAL_STATUS) return imgMapSignalSourceGrabixtoActx(signal, line, source);
    *source = firstLineSource + (isInput(type) ? type : u32{GRABIX_SIGNAL_SYNLINK});
    *line = signal;
    return 0;
}
