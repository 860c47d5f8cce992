// The phase-locked loops (PLLs) with which analog boards that have no video decoder derive their pixel clock from the
// video signal. All registers are computed from the unit's attributes each time, and never read.
#pragma once

#include <chrono>

#include "runtime/status.h"

class AttributeOwner;
struct BoardInfo;

// Values of IMG_ATTR_LOCK_SELECT, which is the signal that the board synchronizes with. Numbers from 0 on stand for the
// CSYNC signal of a video input.
inline constexpr u32 lockToVideo = 0xFFFFFFFF, lockToExternalCSync = 0xFFFFFFFE, lockToExternal = 0xFFFFFFFD,
                     lockToExternalHVSync = 0xFFFFFFFC, lockToExternalHVSyncLinesOnly = 0xFFFFFFFB;

// Returns whether the board gets its frame timing from another signal than a composite sync signal.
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
