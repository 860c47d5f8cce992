// The analog boards without a video decoder recover their pixel clock from the video signal with a phase-locked loop.
// Its registers are made anew from the unit's attributes each time; nothing is read back.
#pragma once

#include <chrono>

#include "runtime/status.h"

class AttributeOwner;
struct BoardInfo;

// What the board takes its line and frame timing from. Numbers from 0 on name a video channel.
inline constexpr u32 lockToVideo = 0xFFFFFFFF, lockToExternalCSync = 0xFFFFFFFE, lockToExternal = 0xFFFFFFFD,
                     lockToExternalHVSync = 0xFFFFFFFC, lockToExternalHVSyncLinesOnly = 0xFFFFFFFB;

// The modes in which the frames don't come from a composite sync signal.
constexpr bool hasSeparateSyncs(u32 lockMode)
{
    return lockMode >= lockToExternalHVSyncLinesOnly && lockMode <= lockToExternal;
}

class PLLData {
public:
    static constexpr std::chrono::milliseconds lockTime{80}; // after a change of the signal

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
