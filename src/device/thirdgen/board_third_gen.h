// The boards of the third generation. The kernel driver connects their trigger lines, pulses and drives.
#pragma once

#include <bitset>

#include "device/board/board.h"

class GrabixBoardThirdGen : public GrabixBoard {
public:
    void reserveTriggerLine(u32 kind, u32 line, Status& status) final;
    void releaseTriggerLine(u32 kind, u32 line, Status& status) final;
    void setTriggerLineFilter(u32 kind, bool enable, Status& status) final;
    std::unique_ptr<PulseImp> createPulseImp(const PulseParameters& pulse, u32 unit, Status& status) final;
    void releasePulseSlot(u32 slot) { pulseSlotsInUse_.reset(slot); }

protected:
    GrabixBoardThirdGen(const BoardModel& model, KernelDevice device, const BoardInfo& info, Status& status);

    std::unique_ptr<TriggerDrive> createTriggerDrive() final;
    std::unique_ptr<EncoderCounter> createEncoderCounter(Status& status) final;

private:
    static constexpr u32 mostPulseSlots = 6;
    const u32 pulseSlots_;
    std::bitset<mostPulseSlots> pulseSlotsInUse_;
};

// The third-generation frame grabbers, which have the bus chip `Drumel`.
class GrabixBoardDrumelBased final : public GrabixBoardThirdGen {
public:
    GrabixBoardDrumelBased(const BoardModel& model, KernelDevice device, const BoardInfo& info, Status& status);

    u32 getLineCount(u32 kind) override;
    bool hasEncoderSupport() override { return model().name == Lobet || hasExtendedIO(); }
    void setExtTrigDifferential(u32 line, bool differential, Status& status) override;
    bool programFPGA(const std::string& path, bool flag, Status& status) override;

private:
    std::shared_ptr<GrabixAcqUnit> createAcqUnit(u32 index, Status& status) override;
    bool hasExtendedIO();
};
