#include "device/interrupts/interrupt_handler.h"

#include <future>

#include "device/board/board.h"
#include "device/unit/acq_unit.h"
#include "platform/thread_id.h"
#include "runtime/process.h"

UserModeInterruptHandler::UserModeInterruptHandler(GrabixBoard& board, u32 device, Status& status)
    : board_(board), device_(device), primaryStopPending_(board.info().units)
{
    noteThreadStart();
    std::promise<u32> id;
    std::future<u32> started = id.get_future();
    thread_ = std::thread([this, id = std::move(id)]() mutable {
        id.set_value(currentThreadId());
        run();
    });
    threadId_ = started.get();
    if (status.failed()) return;
    kernelRegisterInterruptEvent(device_, interrupt_.handle(), status);
    registered_ = status.ok();
}

UserModeInterruptHandler::~UserModeInterruptHandler()
{
    if (registered_) {
        Status ignored;
        kernelUnregisterInterruptEvent(device_, ignored);
    }
    {
        const AccessHold hold(board_.access());
        stopping_ = true;
    }
    interrupt_.set();
    thread_.join();
}

void UserModeInterruptHandler::run()
{
    for (;;) {
        interrupt_.wait(forever);
        const AccessHold hold(board_.access());
        if (stopping_) return;
        pass();
    }
}

void UserModeInterruptHandler::pass()
{
    if (!paused_) {
        InterruptStatusSnapshot snapshot;
        Status reading;
        const u64 time = ++clock_;
        kernelReadInterruptStatus(device_, true, &snapshot, reading);
        for (u32 channel = 0; channel < snapshot.units.size() && channel < primaryStopPending_.size(); ++channel) {
            if (primaryStopPending_[channel]) snapshot.units[channel].primaryEngineStopped = 1;
            primaryStopPending_[channel] = false;
        }
        wakeWhere(time, [&](UMIWaits::Wait& wait) { return wait.matchSnapshot(snapshot); });
        for (u32 channel = 0; channel < snapshot.units.size(); ++channel)
            if (GrabixAcqUnit* unit = board_.getAcqUnit(channel))
                if (const i32 error = latchedError(snapshot.units[channel])) unit->setAcquisitionError(error);
    }
    // A woken thread may post further changes, which are handled before this pass gives the board back.
    while (!changes_.empty()) {
        const StateChange change = changes_.front();
        changes_.pop_front();
        wakeWhere(change.time, [&](UMIWaits::Wait& wait) {
            return wait.unit_.getChannel() == change.channel &&
                   wait.matchSoftwareEvent(change.oldState, change.newState);
        });
    }
}

// Asks each wait once.
template <class Question>
void UserModeInterruptHandler::wakeWhere(u64 time, Question question)
{
    for (auto next = waits_.begin(); next != waits_.end();) {
        UMIWaits::Wait& wait = **next++;
        if (wait.armedAt_ >= time || wait.askedAbout_ == time) continue;
        wait.askedAbout_ = time;
        if (!question(wait)) continue;
        wake(wait);
        next = waits_.begin(); // others may have come and gone while the woken thread had the board
    }
}

void UserModeInterruptHandler::wake(UMIWaits::Wait& wait)
{
    const u32 thread = wait.thread_;
    waits_.remove(&wait);
    wait.woken_.set();
    board_.access().handOver(thread);
}

void UserModeInterruptHandler::wait(UMIWaits::Wait& condition, u32 milliseconds, Status& status)
{
    if (status.failed() || !condition.arm(status)) return;
    if (status.failed()) { // left by an arm that has begun all the same
        status.replace(GRABIX_ERROR_OUT_OF_MEMORY);
        return condition.finish(status);
    }
    condition.thread_ = currentThreadId();
    condition.armedAt_ = clock_;
    waits_.push_back(&condition);

    board_.access().suspend();
    const bool inTime = condition.woken_.wait(milliseconds);
    board_.access().resume();

    status = condition.status_;
    if (!inTime) {
        waits_.remove(&condition); // unless it has been woken in this very moment
        status.fail(platformStatus::timeout);
    }
    condition.finish(status);
    if (condition.unit_.executionState() == ExecutionState::Closed)
        status.replace(GRABIX_ERROR_INVALID_INTERFACE);
    else if (status.failed() && condition.acceptOnTimeout(status))
        status = Status();
}

void UserModeInterruptHandler::postEvent(u32 channel, ExecutionState oldState, ExecutionState newState)
{
    changes_.push_back({++clock_, channel, oldState, newState});
    handleNews();
}

void UserModeInterruptHandler::handleNews()
{
    interrupt_.set();
    board_.access().handOver(threadId_);
}

void UserModeInterruptHandler::postPrimaryEngineStopped(u32 channel)
{
    if (channel < primaryStopPending_.size()) primaryStopPending_[channel] = true;
    interrupt_.set();
}

bool UserModeInterruptHandler::pollPrimaryEngineStopped(u32 channel, Status& status)
{
    if (status.failed()) return false;
    InterruptStatusSnapshot snapshot;
    kernelReadInterruptStatus(device_, false, &snapshot, status);
    return channel < snapshot.units.size() && snapshot.units[channel].primaryEngineStopped;
}
