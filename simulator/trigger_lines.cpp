#include "simulator/trigger_lines.h"

#include <algorithm>

namespace simulator {

namespace {

constexpr u32 acquiringSignal = 7;   // of the signals inside the board
constexpr u32 countableEdges = 0xFF; // between two looks

template <u32 count, class Lines>
void fill(TriggerStatusBlock<count>& block, u8& changed, Lines& lines, bool clear)
{
    for (u32 i = 0; i < count; ++i) {
        auto& line = lines[i];
        block.levels |= u32(line.high) << i;
        block.counts[i] = std::min(line.news, countableEdges);
        block.overflows[i] = line.news > countableEdges;
        changed |= line.news > 0;
        if (clear) line.news = 0;
    }
}

} // namespace

TriggerLines::Line* TriggerLines::find(u32 kind, u32 line, Status& status)
{
    if (kind < kinds && line < linesOfAKind) return &lines_[kind][line];
    status.fail(GRABIX_ERROR_BAD_TRIGGER_LINE);
    return nullptr;
}

void TriggerLines::change(Line& line, bool high, u32 transitions)
{
    if (line.high == high && transitions == 1) return;
    // The last transition leads to the new level, the one before it away from there.
    (high ? line.rising : line.falling) += (transitions + 1) / 2;
    (high ? line.falling : line.rising) += transitions / 2;
    line.high = high;
    if (line.reservations == 0) return;
    line.news += transitions;
    interrupts_.signal();
}

void TriggerLines::set(u32 kind, u32 line, bool high, u32 transitions)
{
    Status unknown;
    Line* const changed = find(kind, line, unknown);
    if (!changed) return;
    change(*changed, high, transitions);
    followSources();
    interrupts_.changed.notify_all();
}

u32 TriggerLines::levels(u32 kind) const
{
    u32 levels = 0;
    for (u32 i = 0; kind < kinds && i < linesOfAKind; ++i) levels |= u32(lines_[kind][i].high) << i;
    return levels;
}

u64 TriggerLines::countEdges(u32 kind, u32 line, bool rising) const
{
    if (kind >= kinds || line >= linesOfAKind) return 0;
    return rising ? lines_[kind][line].rising : lines_[kind][line].falling;
}

void TriggerLines::reserve(u32 kind, u32 line, Status& status)
{
    if (Line* const reserved = find(kind, line, status); reserved && reserved->reservations++ == 0) reserved->news = 0;
}

void TriggerLines::release(u32 kind, u32 line, Status& status)
{
    Line* const released = find(kind, line, status);
    if (!released || released->reservations == 0) return;
    if (--released->reservations == 0) released->news = 0;
}

void TriggerLines::report(InterruptStatusSnapshot& snapshot, bool clear)
{
    fill(snapshot.synlink, snapshot.synlinkChanged, lines_[synlinkLine], clear);
    fill(snapshot.external, snapshot.externalChanged, lines_[externalLine], clear);
    fill(snapshot.isoInput, snapshot.isoInputChanged, lines_[isoInputLine], clear);
    fill(snapshot.isoOutput, snapshot.isoOutputChanged, lines_[isoOutputLine], clear);
}

void TriggerLines::forgetUsers()
{
    for (auto& kind : lines_)
        for (Line& line : kind) line.reservations = line.news = 0;
    drives_.clear();
}

bool TriggerLines::levelOf(const Drive& drive) const
{
    const auto level = [&](LineKind kind) { return levels(kind) >> drive.source % 32 & 1; };
    switch (drive.sourceKind) {
    case externalSource: return level(externalLine) != drive.invert;
    case synlinkSource: return level(synlinkLine) != drive.invert;
    case isoInputSource: return level(isoInputLine) != drive.invert;
    case internalSource: return (drive.source == acquiringSignal && acquiring_ > 0) != drive.invert;
    default: return drive.invert;
    }
}

// One step: a driven line drives no other at once, so that a ring of drives can't run for ever.
void TriggerLines::followSources()
{
    std::vector<bool> levels;
    for (const Drive& drive : drives_) levels.push_back(levelOf(drive));
    for (std::size_t i = 0; i < drives_.size(); ++i) change(lines_[drives_[i].kind][drives_[i].line], levels[i], 1);
}

void TriggerLines::drive(const Drive& drive, Status& status)
{
    if (!find(drive.kind, drive.line, status)) return;
    endDrive(drive.kind, drive.line);
    drives_.push_back(drive);
    followSources();
    interrupts_.changed.notify_all();
}

void TriggerLines::endDrive(u32 kind, u32 line)
{
    std::erase_if(drives_, [&](const Drive& drive) { return drive.kind == kind && drive.line == line; });
}

void TriggerLines::setAcquiring(bool acquiring)
{
    acquiring_ += acquiring ? 1 : -1;
    followSources();
}

} // namespace simulator
