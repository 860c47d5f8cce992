#include "device/signals/signal_ids.h"

#include <span>

#include "grabix/signals.h"

namespace {

struct SourceRange {
    u32 firstId;
    u32 count;
    KernelSource first;
};

constexpr SourceRange driveSources[] = {
    {GRABIX_DRIVE_ACQUIRING, 1, {internalSource, 7}},  {GRABIX_DRIVE_NOT_ACQUIRING, 1, {internalSource, 7, true}},
    {GRABIX_DRIVE_LEVEL_OFF, 1, {internalSource, 0}},  {GRABIX_DRIVE_LEVEL_ON, 1, {internalSource, 0, true}},
    {GRABIX_DRIVE_INTERNAL_1, 1, {internalSource, 5}}, {GRABIX_DRIVE_INTERNAL_2, 1, {internalSource, 4}},
    {GRABIX_DRIVE_INTERNAL_3, 1, {internalSource, 9}}, {GRABIX_DRIVE_INTERNAL_3_INVERTED, 1, {internalSource, 9, true}},
    {GRABIX_DRIVE_SCALED_ENCODER, 1, {encoderSource}}, {GRABIX_DRIVE_EXTERNAL_LINE, 9, {externalSource}},
    {GRABIX_DRIVE_SYNLINK_LINE, 7, {synlinkSource}},   {GRABIX_DRIVE_ISO_INPUT_LINE, 3, {isoInputSource}},
};

constexpr SourceRange gateSources[] = {
    {GRABIX_GATE_DEFAULT, 1, {internalSource, 10}},    {GRABIX_GATE_SCALED_ENCODER, 1, {encoderSource}},
    {GRABIX_GATE_EXTERNAL_LINE, 9, {externalSource}},  {GRABIX_GATE_SYNLINK_LINE, 7, {synlinkSource}},
    {GRABIX_GATE_ISO_INPUT_LINE, 3, {isoInputSource}},
};

std::optional<KernelSource> findSource(std::span<const SourceRange> ranges, u32 id)
{
    for (const SourceRange& range : ranges)
        if (id - range.firstId < range.count)
            return KernelSource{range.first.kind, range.first.index + id - range.firstId, range.first.inverted};
    return {};
}

u32 idOfLine(std::span<const SourceRange> ranges, u32 lineKind, u32 line, Status& status)
{
    const std::optional<u32> kind = findSourceKind(lineKind);
    for (const SourceRange& range : ranges)
        if (kind == range.first.kind && line < range.count) return range.firstId + line;
    status.fail(GRABIX_ERROR_BAD_TRIGGER_LINE);
    return 0;
}

} // namespace

std::optional<KernelSource> findDriveSource(u32 id)
{
    return findSource(driveSources, id);
}

std::optional<KernelSource> findGateSource(u32 id)
{
    return findSource(gateSources, id);
}

u32 lookupTriggerLineSignal(u32 lineKind, u32 line, Status& status)
{
    return idOfLine(gateSources, lineKind, line, status);
}

u32 lookupLineDriveSource(u32 lineKind, u32 line, Status& status)
{
    return idOfLine(driveSources, lineKind, line, status);
}

std::optional<u32> findSourceKind(u32 lineKind)
{
    switch (lineKind) {
    case externalLine: return externalSource;
    case synlinkLine: return synlinkSource;
    case isoInputLine: return isoInputSource;
    default: return {};
    }
}
