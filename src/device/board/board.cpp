#include "device/board/board.h"

#include <atomic>

#include <unistd.h>

#include "attributes/registry.h"
#include "device/signals/encoder_control.h"
#include "device/signals/trigger_drives.h"
#include "device/unit/acq_unit.h"

namespace {

// Boards are numbered on, through 23 bits.
u32 nextKey()
{
    constexpr u32 lastKey = 0x7FFFFF;
    static std::atomic<u32> count{0};
    return ++count & lastKey;
}

// A board that reaches only the lower 4 GB can't serve a computer with much more.
bool outgrows(const BoardInfo& info)
{
    constexpr u64 limit = 0xC0000000;
    const u64 physicalMemory = static_cast<u64>(sysconf(_SC_PHYS_PAGES)) * static_cast<u64>(sysconf(_SC_PAGESIZE));
    return !info.reachesAbove4GB && physicalMemory > limit;
}

} // namespace

GrabixBoard::GrabixBoard(KernelDevice device, const BoardInfo& info, Status& status)
    : device_(std::move(device)),
      info_(info),
      enforcesMemoryLimit_(outgrows(info)),
      key_(nextKey()),
      interrupts_(std::make_unique<UserModeInterruptHandler>(*this, device_.handle(), status))
{
}

GrabixBoard::~GrabixBoard()
{
    destroyAttributes();
    triggerDrives_.reset();
    encoder_.reset();
    interrupts_.reset();
}

void GrabixBoard::initialize(Status& status)
{
    if (status.failed()) return;
    triggerDrives_ = std::make_unique<TriggerDriveList>(createTriggerDrive());
    buildAttributes(boardAttributeRegistry(), getAttributeColumnOffset(), status);
    encoder_ = std::make_unique<EncoderControl>(*this);
    encoder_->setEncoderCounter(createEncoderCounter(status));
}

void GrabixBoard::enforceMemoryLimit(bool enforce)
{
    enforcesMemoryLimit_ = enforce && outgrows(info_);
}

bool GrabixBoard::reaches(u64 physicalAddress, u64 size) const
{
    constexpr u64 fourGigabytes = u64{1} << 32;
    return info_.reachesAbove4GB || physicalAddress <= fourGigabytes - size;
}

std::unique_ptr<EncoderCounter> GrabixBoard::createEncoderCounter(Status&)
{
    return nullptr;
}

GrabixAcqUnit* GrabixBoard::getAcqUnit(u32 index) const
{
    for (const auto& unit : units_)
        if (unit->getChannel() == index) return unit.get();
    return nullptr;
}

u32 GrabixBoard::getLineCount(u32 kind)
{
    switch (kind) {
    case externalLine: return info_.externalLines;
    case synlinkLine: return info_.synlinkLines;
    case isoInputLine: return info_.isoInputs;
    case isoOutputLine: return info_.isoOutputs;
    default: return 0;
    }
}

u32 GrabixBoard::readLineState(u32 kind, Status& status)
{
    if (getLineCount(kind) > 0) return kernelGetTriggerState(device(), kind, status);
    status.fail(GRABIX_ERROR_BAD_TRIGGER_LINE);
    return 0;
}

void GrabixBoard::setExtTrigDifferential(u32, bool, Status& status)
{
    status.fail(GRABIX_ERROR_NOT_SUPPORTED);
}
void GrabixBoard::setTriggerLineFilter(u32, bool, Status& status)
{
    status.fail(GRABIX_ERROR_NOT_SUPPORTED);
}
void GrabixBoard::setClockFrequency(double, Status& status)
{
    status.fail(GRABIX_ERROR_NOT_SUPPORTED);
}

bool GrabixBoard::programFPGA(const std::string&, bool, Status& status)
{
    status.fail(GRABIX_ERROR_NOT_SUPPORTED);
    return false;
}
