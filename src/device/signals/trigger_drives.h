// A trigger drive puts a signal out on one of the board's trigger lines: a signal of the acquisition, another line, or
// the scaled encoder. A board has at most one for each line.
#pragma once

#include <memory>
#include <vector>

#include "runtime/status.h"

class TriggerDrive {
public:
    virtual ~TriggerDrive() = default; // takes the signal off the line again
    virtual std::unique_ptr<TriggerDrive> clone() const = 0;

    // Drives the line, also when it is driven already. After an error the old signal may be gone.
    virtual void set(u32 channel, u32 lineKind, u32 line, u32 source, bool high, Status& status) = 0;
    virtual void onAcquisitionStart() {}
    virtual void onAcquisitionStop() {}

    bool drives(u32 lineKind, u32 line) const { return lineKind == lineKind_ && line == line_; }
    bool belongsTo(u32 channel) const { return channel == channel_; }
    void preserveOutput() { preserve_ = true; } // keep the line's level when the drive ends

protected:
    u32 channel_ = 0;
    u32 lineKind_ = 0;
    u32 line_ = 0;
    u32 source_ = 0;
    bool high_ = true;
    bool preserve_ = false;
};

// What becomes of a line's level when its drive ends.
enum class DrivenLevel { release, preserve };

// Guarded by the board's lock.
class TriggerDriveList {
public:
    explicit TriggerDriveList(std::unique_ptr<TriggerDrive> prototype) : prototype_(std::move(prototype)) {}

    void set(u32 channel, u32 lineKind, u32 line, u32 source, bool high, Status& status);
    void remove(u32 lineKind, u32 line);
    void removeForUnit(u32 channel, DrivenLevel level);
    void notifyAcquisitionStart();
    void notifyAcquisitionStop();

private:
    std::unique_ptr<TriggerDrive> prototype_;
    std::vector<std::unique_ptr<TriggerDrive>> drives_;
};
