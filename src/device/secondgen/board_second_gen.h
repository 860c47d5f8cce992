// On second-generation boards the library wires the trigger lines itself, from the board's routing resources.
#pragma once

#include "device/board/board.h"
#include "device/routing/trigger_line_reservation.h"

// The managers go before GrabixBoard's drives and encoder do. That is safe because a unit takes its drives, pulses and
// divider along when it closes.
class GrabixBoardSecondGen : public GrabixBoard {
public:
    OzuResourceManager& chip() { return chip_; } // unused on a model without the timing chip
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

// The analog and digital boards built around the timing chip `Ozu`.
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

    ResourceSet sharedIntTrig_; // the driver's own, to watch Synlink lines
};
