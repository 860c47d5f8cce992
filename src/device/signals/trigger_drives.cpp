#include "device/signals/trigger_drives.h"

void TriggerDriveList::set(u32 channel, u32 lineKind, u32 line, u32 source, bool high, Status& status)
{
    if (status.failed()) return;
    for (const auto& drive : drives_)
        if (drive->drives(lineKind, line)) return drive->set(channel, lineKind, line, source, high, status);

    std::unique_ptr<TriggerDrive> drive = prototype_->clone();
    drive->set(channel, lineKind, line, source, high, status);
    if (status.ok()) drives_.push_back(std::move(drive));
}

void TriggerDriveList::remove(u32 lineKind, u32 line)
{
    std::erase_if(drives_, [=](const auto& drive) { return drive->drives(lineKind, line); });
}

void TriggerDriveList::removeForUnit(u32 channel, DrivenLevel level)
{
    for (const auto& drive : drives_)
        if (level == DrivenLevel::preserve && drive->belongsTo(channel)) drive->preserveOutput();
    std::erase_if(drives_, [=](const auto& drive) { return drive->belongsTo(channel); });
}

void TriggerDriveList::notifyAcquisitionStart()
{
    for (const auto& drive : drives_) drive->onAcquisitionStart();
}

void TriggerDriveList::notifyAcquisitionStop()
{
    for (const auto& drive : drives_) drive->onAcquisitionStop();
}
