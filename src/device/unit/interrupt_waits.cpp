#include "device/unit/interrupt_waits.h"

#include "device/buffers/buffer_number.h"
#include "device/unit/acq_unit.h"
#include "grabix/attributes.h"

i32 latchedError(const UnitStatusRecord& record)
{
    constexpr std::array<i32, 7> errors = {GRABIX_ERROR_NO_VIDEO_SOURCE,        GRABIX_ERROR_FIFO_OVERFLOW,
                                           GRABIX_ERROR_DEVICE_TOO_HOT,         GRABIX_ERROR_CAMERA_TOO_FAST,
                                           GRABIX_ERROR_LIGHTING_ABNORMAL_LOAD, GRABIX_ERROR_BOARD_HEALTH,
                                           GRABIX_ERROR_POCL_OVERCURRENT};
    for (std::size_t i = 0; i < errors.size(); ++i)
        if (record.errorFlags[i] == 1) return errors[i];
    return 0;
}

namespace UMIWaits {

namespace {

struct LineNews {
    bool changed, high, overflow;
    u32 transitions;
};

template <u32 lines>
LineNews readLine(bool changed, const TriggerStatusBlock<lines>& block, u32 line)
{
    if (line >= lines) return {};
    return {changed, (block.levels >> line & 1) != 0, block.overflows[line] != 0, block.counts[line]};
}

LineNews readLine(const InterruptStatusSnapshot& snapshot, u32 kind, u32 line)
{
    switch (kind) {
    case externalLine: return readLine(snapshot.externalChanged, snapshot.external, line);
    case synlinkLine: return readLine(snapshot.synlinkChanged, snapshot.synlink, line);
    case isoInputLine: return readLine(snapshot.isoInputChanged, snapshot.isoInput, line);
    case isoOutputLine: return readLine(snapshot.isoOutputChanged, snapshot.isoOutput, line);
    default: return {};
    }
}

} // namespace

UnitWait::UnitWait(GrabixAcqUnit& unit, const AcquisitionOutcome* acquisition)
    : Wait(unit.getChannel()), unit_(unit), acquisition_(acquisition)
{
}

bool UnitWait::isUnitClosed() const
{
    return unit_.executionState() == ExecutionState::Closed;
}

bool UnitWait::arm(Status& status)
{
    if (!unit_.isCameraInitialized()) status.fail(GRABIX_ERROR_NOT_INITIALIZED);
    return status.ok();
}

bool UnitWait::matchSoftwareEvent(ExecutionState newState)
{
    if (newState == ExecutionState::Stopped || isGivenUp()) return endWith(GRABIX_ERROR_NO_ACQUISITION);
    if (newState == ExecutionState::Open) return endWith(GRABIX_ERROR_NOT_INITIALIZED);
    return false;
}

// The driver reports two channels. Others have no news.
const UnitStatusRecord& UnitWait::record(const InterruptStatusSnapshot& snapshot) const
{
    static constexpr UnitStatusRecord noNews;
    return channel_ < snapshot.units.size() ? snapshot.units[channel_] : noNews;
}

bool UnitWait::endWith(i32 code)
{
    status_.replace(code);
    return true;
}

bool UnitWait::endOnError(const UnitStatusRecord& record)
{
    const i32 error = latchedError(record);
    return error != 0 && endWith(error);
}

bool BufferWait::acceptOnTimeout(const Status& status)
{
    if (status.code() != GRABIX_ERROR_NO_ACQUISITION && status.code() != platformStatus::timeout) return false;
    Status reading;
    return hasReachedByTimeout(target_, lastNumber(reading));
}

bool AICWait::arm(Status& status)
{
    return UnitWait::arm(status) && kernelArmAcquiredWait(unit_.device(), unit_.getChannel(), target_, status) != 0;
}

void AICWait::finish(Status& status)
{
    Status own;
    kernelDisarmAcquiredWait(unit_.device(), unit_.getChannel(), own);
    status.merge(own);
}

bool AICWait::matchSnapshot(const InterruptStatusSnapshot& snapshot)
{
    const UnitStatusRecord& news = record(snapshot);
    return (news.acquiredUpdated && hasReached(target_, news.acquiredCount)) || endOnError(news);
}

u32 AICWait::lastNumber(Status& status)
{
    return unit_.getLastAcquiredBufferNumber(status);
}

bool TICWait::arm(Status& status)
{
    return UnitWait::arm(status) && kernelArmTransferredWait(unit_.device(), unit_.getChannel(), target_, status) != 0;
}

void TICWait::finish(Status& status)
{
    Status own;
    kernelDisarmTransferredWait(unit_.device(), unit_.getChannel(), own);
    status.merge(own);
}

bool TICWait::matchSnapshot(const InterruptStatusSnapshot& snapshot)
{
    const UnitStatusRecord& news = record(snapshot);
    return (news.transferredUpdated && hasReached(target_, news.transferredCount)) || endOnError(news);
}

// Images in the board's own memory can still be transferred after the acquisition has stopped.
bool TICWait::matchSoftwareEvent(ExecutionState newState)
{
    if (newState == ExecutionState::Stopped && !unit_.tryAttribute<Bool32>(IMG_ATTR_ACQUIRE_TO_SYSTEM_MEMORY))
        return false;
    return UnitWait::matchSoftwareEvent(newState);
}

u32 TICWait::lastNumber(Status& status)
{
    return unit_.getLastTransferredBufferNumber(status);
}

bool ExecutionStateWait::arm(Status& status)
{
    if (!UnitWait::arm(status)) return false;
    if (unit_.executionState() < lowest_) status.fail(GRABIX_ERROR_NO_ACQUISITION);
    return status.ok() && unit_.executionState() != state_;
}

bool ExecutionStateWait::matchSoftwareEvent(ExecutionState newState)
{
    if (newState == state_) return true;
    if (newState == ExecutionState::Open) return endWith(GRABIX_ERROR_NOT_INITIALIZED);
    return (newState < lowest_ || isGivenUp()) && endWith(GRABIX_ERROR_NO_ACQUISITION);
}

bool TriggerWait::arm(Status& status)
{
    if (!UnitWait::arm(status)) return false;
    const auto hasLevel = [&] {
        const bool high = unit_.board().readLineState(lineKind_, status) >> line_ & 1;
        return mode_ == (high ? TriggerWaitMode::high : TriggerWaitMode::low);
    };
    if (hasLevel()) return false;
    unit_.board().reserveTriggerLine(lineKind_, line_, status);
    reserved_ = status.ok();

    // Changes are reported only from now on, and the level may have come since it was read.
    const bool waitsForLevel = mode_ == TriggerWaitMode::high || mode_ == TriggerWaitMode::low;
    if (!reserved_ || !waitsForLevel || !hasLevel()) return true;
    finish(status);
    return false;
}

void TriggerWait::finish(Status& status)
{
    if (!reserved_) return;
    Status own;
    unit_.board().releaseTriggerLine(lineKind_, line_, own);
    status.merge(own);
}

bool TriggerWait::matchSnapshot(const InterruptStatusSnapshot& snapshot)
{
    const LineNews news = readLine(snapshot, lineKind_, line_);
    if (!news.changed) return false;
    if (news.overflow) return endWith(GRABIX_ERROR_TRIGGERS_TOO_FAST);
    if (mode_ > TriggerWaitMode::low) return true; // none of these: any change will do

    const bool waitsForEdge = mode_ == TriggerWaitMode::risingEdge || mode_ == TriggerWaitMode::fallingEdge;
    const bool wantsHigh = mode_ == TriggerWaitMode::risingEdge || mode_ == TriggerWaitMode::high;
    // The level wasn't there when the wait began: a single change to the other is older.
    if (!waitsForEdge) return news.high == wantsHigh || news.transitions > 1;
    if (news.transitions != 1) return news.transitions > 1;
    if (news.high == wantsHigh) return true;
    // That was the other edge: the next change, or the level, is the one.
    mode_ = wantsHigh ? TriggerWaitMode::high : TriggerWaitMode::low;
    return false;
}

// Lines go on while no acquisition runs.
bool TriggerWait::matchSoftwareEvent(ExecutionState newState)
{
    return newState == ExecutionState::Open && endWith(GRABIX_ERROR_NOT_INITIALIZED);
}

bool FrameStartWait::arm(Status& status)
{
    if (!UnitWait::arm(status)) return false;
    unit_.beginFrameStartWait(status);
    reserved_ = status.ok();
    return true;
}

void FrameStartWait::finish(Status& status)
{
    if (!reserved_) return;
    Status own; // after a time-out too
    unit_.endFrameStartWait(own);
    status.merge(own);
}

bool FrameStartWait::matchSnapshot(const InterruptStatusSnapshot& snapshot)
{
    const UnitStatusRecord& news = record(snapshot);
    return news.frameStart || endOnError(news);
}

} // namespace UMIWaits
