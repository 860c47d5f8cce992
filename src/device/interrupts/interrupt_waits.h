// What a thread can wait for on an acquisition unit. The condition stands on the waiting thread's stack; the board's
// interrupt handler asks it whether news from the hardware, or a change of the unit's state, fulfils it.
#pragma once

#include "attributes/execution_state.h"
#include "platform/event.h"
#include "protocol/records.h"
#include "runtime/status.h"

class GrabixAcqUnit;
class UserModeInterruptHandler;

// The first latched error of a channel as a status, or 0.
i32 latchedError(const UnitStatusRecord& record);

namespace UMIWaits {

// All operations run while the board is held, by the waiting thread or by the handler.
class Wait {
public:
    explicit Wait(GrabixAcqUnit& unit) : unit_(unit) {}
    Wait(const Wait&) = delete;

    // False when there is nothing to wait for, or the wait can't begin: then the status says why.
    virtual bool arm(Status& status);
    virtual void finish(Status&) {}

    // True ends the wait, with an error when the condition failed.
    virtual bool matchSnapshot(const InterruptStatusSnapshot& snapshot) = 0;
    virtual bool matchSoftwareEvent(ExecutionState newState);

    // After a time-out: has it come all the same?
    virtual bool acceptOnTimeout(const Status&) { return false; }

protected:
    ~Wait() = default;
    const UnitStatusRecord& record(const InterruptStatusSnapshot& snapshot) const;
    bool endWith(i32 code);
    bool endOnError(const UnitStatusRecord& record);

    GrabixAcqUnit& unit_;
    Status status_;

private:
    friend class ::UserModeInterruptHandler;
    Event woken_;
    u32 thread_ = 0;
};

// A buffer number acquired by the hardware, or transferred into the computer's memory.
class BufferWait : public Wait {
public:
    BufferWait(GrabixAcqUnit& unit, u32 target) : Wait(unit), target_(target) {}
    bool acceptOnTimeout(const Status& status) final;

protected:
    ~BufferWait() = default;
    virtual u32 lastNumber(Status& status) = 0;
    const u32 target_;
};

class AICWait final : public BufferWait {
public:
    using BufferWait::BufferWait;
    bool arm(Status& status) override;
    void finish(Status& status) override;
    bool matchSnapshot(const InterruptStatusSnapshot& snapshot) override;

private:
    u32 lastNumber(Status& status) override;
};

class TICWait final : public BufferWait {
public:
    using BufferWait::BufferWait;
    bool arm(Status& status) override;
    void finish(Status& status) override;
    bool matchSnapshot(const InterruptStatusSnapshot& snapshot) override;
    bool matchSoftwareEvent(ExecutionState newState) override;

private:
    u32 lastNumber(Status& status) override;
};

class ExecutionStateWait final : public Wait {
public:
    ExecutionStateWait(GrabixAcqUnit& unit, ExecutionState state) : Wait(unit), state_(state) {}
    bool arm(Status& status) override;
    bool matchSnapshot(const InterruptStatusSnapshot&) override { return false; }
    bool matchSoftwareEvent(ExecutionState newState) override;

private:
    const ExecutionState state_;
};

enum class TriggerWaitMode : u32 { risingEdge = 0, fallingEdge = 1, high = 2, low = 3 };

class TriggerWait final : public Wait {
public:
    // The board must have the line.
    TriggerWait(GrabixAcqUnit& unit, u32 lineKind, u32 line, TriggerWaitMode mode)
        : Wait(unit), lineKind_(lineKind), line_(line), mode_(mode)
    {
    }
    bool arm(Status& status) override;
    void finish(Status& status) override;
    bool matchSnapshot(const InterruptStatusSnapshot& snapshot) override;
    bool matchSoftwareEvent(ExecutionState newState) override;

private:
    const u32 lineKind_, line_;
    TriggerWaitMode mode_;
};

class FrameStartWait final : public Wait {
public:
    using Wait::Wait;
    bool arm(Status& status) override;
    void finish(Status& status) override;
    bool matchSnapshot(const InterruptStatusSnapshot& snapshot) override;
};

} // namespace UMIWaits
