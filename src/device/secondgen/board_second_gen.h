// The boards of the second generation. The library itself connects the signals of these boards, with the resources in
// device/routing/.
#pragma once

#include "device/board/board.h"
#include "device/routing/trigger_line_reservation.h"

// The drives and the encoder belong to the base class, so they are destroyed after the resource managers that they use.
// This is safe, because a unit removes its drives, its pulses and its encoder divider when it closes.
class GrabixBoardSecondGen : public GrabixBoard {
public:
    OzuResourceManager& chip() { return chip_; } // not used on models without the timing chip
    EventResourceManager& events() { return events_; }
    TriggerPinResourceManager& lines() { return lines_; }

    void reserveTriggerLine(u32 kind, u32 line, Status& status) final;
    void releaseTriggerLine(u32 kind, u32 line, Status& status) final;
    u32 countSynlinkLinesInUse() final { return lines_.countOpenOfType(synlinkLine); }
    void setExtTrigDifferential(u32 line, bool differential, Status& status) final;

protected:
    GrabixBoardSecondGen(const BoardModel& model, KernelDevice device, const BoardInfo& info, Status& status);

private:
    std::unique_ptr<TriggerDrive> createTriggerDrive() final;
    virtual void reserveSynlinkLine(u32 line, Status& status);
    virtual void releaseSynlinkLine(u32, Status&) {}

    OzuResourceManager chip_;
    EventResourceManager events_;
    TriggerPinResourceManager lines_;
    TriggerLineReservation reservation_;
};

// The boards with the timing chip `Ozu`.
class GrabixBoardGroup1 : public GrabixBoardSecondGen {
public:
    std::unique_ptr<PulseImp> createPulseImp(const PulseParameters& pulse, u32 unit, Status& status) final;
    bool hasEncoderSupport() final { return model().name == Kimro; }

protected:
    GrabixBoardGroup1(const BoardModel& model, KernelDevice device, const BoardInfo& info, Status& status);

private:
    std::unique_ptr<EncoderCounter> createEncoderCounter(Status& status) final;
    void reserveSynlinkLine(u32 line, Status& status) final;
    void releaseSynlinkLine(u32 line, Status& status) final;

    ResourceSet sharedIntTrig_; // an internal trigger with which the kernel driver watches Synlink lines
};
