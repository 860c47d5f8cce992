// The phase-locked loops (PLLs) that derive the pixel clock from the video signal, on analog boards without a video
// decoder. All registers are computed from the unit's attributes each time, and never read.
#pragma once

#include <chrono>

#include "runtime/status.h"

class AttributeOwner;
struct BoardInfo;

// Values of IMG_ATTR_LOCK_SELECT, which is the signal that the board synchronizes with. The values 0 to 3 stand for the
// CSYNC signal of the video input with this number.
inline constexpr u32 lockToVideo = 0xFFFFFFFF, lockToExternalCSync = 0xFFFFFFFE, lockToExternal = 0xFFFFFFFD,
                     lockToExternalHVSync = 0xFFFFFFFC, lockToExternalHVSyncLinesOnly = 0xFFFFFFFB;

// Returns whether the board synchronizes with an external signal other than CSYNC.
constexpr bool hasSeparateSyncs(u32 lockMode)
{
    return lockMode >= lockToExternalHVSyncLinesOnly && lockMode <= lockToExternal;
}

class PLLData {
public:
    static constexpr std::chrono::milliseconds lockTime{80}; // after a change of the video signal

    virtual void program(u32 device, Status& status) const = 0;

protected:
    ~PLLData() = default;
};

// The ML6431 of `Relup` and `Somav`.
class MicrolinearData final : public PLLData {
public:
    MicrolinearData(const AttributeOwner& unit, const BoardInfo& board) : unit_(unit), board_(board) {}
    void program(u32 device, Status& status) const override;

private:
    const AttributeOwner& unit_;
    const BoardInfo& board_;
};

// The chip of `Pudex`.
class ICS1523Data final : public PLLData {
public:
    explicit ICS1523Data(const AttributeOwner& unit) : unit_(unit) {}
    void program(u32 device, Status& status) const override;

private:
    const AttributeOwner& unit_;
};
