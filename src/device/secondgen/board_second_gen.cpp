#include "device/secondgen/board_second_gen.h"

#include <algorithm>

#include "device/secondgen/encoder_second_gen.h"
#include "device/secondgen/pulse_second_gen.h"
#include "device/secondgen/trigger_drive_second_gen.h"

namespace {

constexpr u32 sharedIntTrigLine = 5;

// Reads how many event slots the board has. The low five bits of the register are the number of all slots, and the high
// three bits the number of slots in the first range.
//
// Compatibility: keep both reads, because kernel requests must not change.
EventResourceManager::Slots readEventSlots(u32 device, Status& status)
{
    constexpr u32 window = 3, offset = 140;
    const u32 counts = kernelRead8(device, window, offset, status);
    const u32 all = counts & 0x1F;
    const u32 secondRange = all - std::min(all, counts >> 5);
    return {u32{kernelRead8(device, window, offset, status)} >> 5, secondRange};
}

} // namespace

GrabixBoardSecondGen::GrabixBoardSecondGen(const BoardModel& model, KernelDevice device, const BoardInfo& info,
                                           Status& status)
    : GrabixBoard(model, std::move(device), info, status),
      chip_(this->device()),
      events_(this->device(), readEventSlots(this->device(), status)),
      lines_(chip_, events_, {info.externalLines, model.isOneOf(withoutSynlink) ? 0 : info.synlinkLines}),
      reservation_(lines_)
{
}

void GrabixBoardSecondGen::reserveTriggerLine(u32 kind, u32 line, Status& status)
{
    if (!isValidTriggerLine(kind, line)) return status.fail(GRABIX_ERROR_BAD_TRIGGER_LINE);
    if (kind == externalLine) reservation_.reserveTriggerLine(line, status);
    if (kind == synlinkLine) reserveSynlinkLine(line, status);
}

void GrabixBoardSecondGen::releaseTriggerLine(u32 kind, u32 line, Status& status)
{
    if (!isValidTriggerLine(kind, line)) return status.fail(GRABIX_ERROR_BAD_TRIGGER_LINE);
    if (kind == externalLine) reservation_.releaseTriggerLine(line, status);
    if (kind == synlinkLine) releaseSynlinkLine(line, status);
}

std::unique_ptr<TriggerDrive> GrabixBoardSecondGen::createTriggerDrive()
{
    return std::make_unique<TriggerDriveSecondGen>(*this);
}

void GrabixBoardSecondGen::reserveSynlinkLine(u32, Status& status)
{
    if (model().isOneOf(colorAnalog)) status.fail(GRABIX_ERROR_BAD_TRIGGER_LINE);
}

void GrabixBoardSecondGen::setExtTrigDifferential(u32 line, bool differential, Status& status)
{
    kernelSetExtTrigDifferential(device(), line, differential, status);
}

GrabixBoardGroup1::GrabixBoardGroup1(const BoardModel& model, KernelDevice device, const BoardInfo& info,
                                     Status& status)
    : GrabixBoardSecondGen(model, std::move(device), info, status)
{
    sharedIntTrig_.add(chip().createIntTrig())->restrictToLine(sharedIntTrigLine);
    sharedIntTrig_.allocate(status);
}

std::unique_ptr<PulseImp> GrabixBoardGroup1::createPulseImp(const PulseParameters& pulse, u32, Status& status)
{
    auto imp = std::make_unique<OzuBasedPulseImp>(*this, pulse, status);
    return status.ok() ? std::move(imp) : nullptr;
}

std::unique_ptr<EncoderCounter> GrabixBoardGroup1::createEncoderCounter(Status&)
{
    return hasEncoderSupport() ? makeEncoderCounterOzuBased() : nullptr;
}

void GrabixBoardGroup1::reserveSynlinkLine(u32 line, Status& status)
{
    kernelReserveSynlinkLine(device(), line, sharedIntTrigLine, status);
}

void GrabixBoardGroup1::releaseSynlinkLine(u32 line, Status& status)
{
    kernelReleaseSynlinkLine(device(), line, status);
}
