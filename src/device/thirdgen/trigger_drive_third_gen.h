// A trigger drive of the third generation. The kernel driver connects the signal to the line.
#pragma once

#include "device/signals/signal_ids.h"
#include "device/signals/trigger_drives.h"

class GrabixBoard;

class TriggerDriveThirdGen final : public TriggerDrive {
public:
    explicit TriggerDriveThirdGen(GrabixBoard& board) : board_(board) {}
    ~TriggerDriveThirdGen() override;
    std::unique_ptr<TriggerDrive> clone() const override;
    void set(u32 channel, u32 lineKind, u32 line, u32 source, bool high, Status& status) override;
    void stop(Status& status) override;

private:
    KernelSource encodeSource(u32 channel, u32 source, Status& status) const;
    u32 connect(u32 channel, const KernelSource& source, bool high, Status& status) const;

    GrabixBoard& board_;
    bool programmed_ = false;
    // After a failed change, the line has its old signal or none. So the next set() must connect it again, even if
    // nothing seems to change.
    bool changeFailed_ = false;
    u32 kernelHandle_ = 0;
    bool keepsLevelOnClose_ = false; // IMG_ATTR_PRESERVE_TRIG_DRIVE_IO_STATE at the last set(); false after stop()
};
