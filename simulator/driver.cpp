#include "simulator/driver.h"

#include <algorithm>

namespace simulator {

Driver& Driver::get()
{
    static Driver& driver = *new Driver;
    return driver;
}

void Driver::setBoards(const std::vector<BoardDescription>& boards, const FailedDevices& failedDevices)
{
    const std::lock_guard lock(lock_);
    present_.clear();
    for (const BoardDescription& description : boards) {
        const u32 serialNumber = description.info.serialNumber;
        auto slot = std::find_if(slots_.begin(), slots_.end(), [&](auto& s) { return s.serialNumber == serialNumber; });
        if (slot == slots_.end()) slot = slots_.insert(slot, Slot{serialNumber, nullptr});
        if (slot->users == 0) {
            *slot = {serialNumber, std::make_shared<Board>(description)};
        } else {
            const std::lock_guard boardLock(slot->board->lock);
            slot->board->describe(description);
        }
        present_.push_back(static_cast<u32>(slot - slots_.begin()));
    }
    failedDevices_ = failedDevices;
}

std::shared_ptr<Board> Driver::boardAt(u32 index) const
{
    const std::lock_guard lock(lock_);
    return slots_[present_.at(index)].board;
}

std::vector<u32> Driver::serialNumbers() const
{
    const std::lock_guard lock(lock_);
    std::vector<u32> numbers;
    for (const u32 place : present_) numbers.push_back(slots_[place].serialNumber);
    return numbers;
}

FailedDevices Driver::failedDevices() const
{
    const std::lock_guard lock(lock_);
    return failedDevices_;
}

u32 Driver::open(u32 serialNumber, bool onlyLook, bool& isFirst, Status& status)
{
    const std::lock_guard lock(lock_);
    const auto place =
        std::find_if(present_.begin(), present_.end(), [&](u32 p) { return slots_[p].serialNumber == serialNumber; });
    if (place == present_.end()) {
        status.fail(GRABIX_ERROR_DEVICE_NOT_FOUND);
        return 0;
    }
    const u32 device = firstHandle + 2 * *place;
    if (onlyLook) return device + 1;
    Slot& slot = slots_[*place];
    isFirst = !slot.wasOpened;
    slot.wasOpened = true;
    ++slot.users;
    return device;
}

Driver::Slot* Driver::findSlot(u32 device, Status& status)
{
    const u32 place = (device - firstHandle) / 2;
    if (place < slots_.size() && (isQueryHandle(device) || slots_[place].users > 0)) return &slots_[place];
    status.fail(place < slots_.size() ? GRABIX_ERROR_DEVICE_CLOSED : GRABIX_ERROR_DEVICE_NOT_FOUND);
    return nullptr;
}

void Driver::close(u32 device, Status& status)
{
    const std::lock_guard lock(lock_);
    Slot* const slot = findSlot(device, status);
    if (!slot || isQueryHandle(device) || --slot->users > 0) return;
    const std::lock_guard boardLock(slot->board->lock);
    slot->board->close();
}

std::shared_ptr<Board> Driver::find(u32 device, Status& status)
{
    const std::lock_guard lock(lock_);
    const Slot* const slot = findSlot(device, status);
    return slot ? slot->board : nullptr;
}

} // namespace simulator
