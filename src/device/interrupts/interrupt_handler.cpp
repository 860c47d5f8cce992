#include "device/interrupts/interrupt_handler.h"

#include "device/board/board.h"
#include "device/unit/acq_unit.h"
#include "platform/thread_id.h"
#include "runtime/process.h"

UserModeInterruptHandler::UserModeInterruptHandler(GrabixBoard& board, u32 device, Status& status)
    : board_(board), device_(device)
{
    noteThreadStart();
    thread_ = std::thread([this] { run(); });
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
        takeNews();
    }
}

void UserModeInterruptHandler::takeNews()
{
    InterruptStatusSnapshot snapshot;
    Status reading;
    kernelReadInterruptStatus(device_, true, &snapshot, reading);
    const Waits fulfilled = takeWhere([&](UMIWaits::Wait& wait) { return wait.matchSnapshot(snapshot); });
    for (u32 channel = 0; channel < snapshot.units.size(); ++channel)
        if (GrabixAcqUnit* unit = board_.getAcqUnit(channel)) unit->handleNews(snapshot.units[channel]);
    wake(fulfilled);
}

// All waits are asked before the first of them ends, for its thread may change anything.
template <class Question>
UserModeInterruptHandler::Waits UserModeInterruptHandler::takeWhere(Question isFulfilled)
{
    Waits fulfilled;
    for (auto next = waits_.begin(); next != waits_.end();) {
        const auto wait = next++;
        if (isFulfilled(**wait)) fulfilled.splice(fulfilled.end(), waits_, wait);
    }
    return fulfilled;
}

// The threads that are still to come can't get the board meanwhile, so their waits stay where they are.
void UserModeInterruptHandler::wake(const Waits& waits)
{
    for (UMIWaits::Wait* wait : waits) {
        const u32 thread = wait->thread_;
        wait->woken_.set();
        board_.access().handOver(thread);
    }
}

void UserModeInterruptHandler::wait(UMIWaits::Wait& condition, u32 milliseconds, Status& status)
{
    if (status.failed() || !condition.arm(status)) return;
    if (status.failed()) { // left by an arm that has begun all the same
        status.replace(GRABIX_ERROR_OUT_OF_MEMORY);
        return condition.finish(status);
    }
    condition.thread_ = currentThreadId();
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

void UserModeInterruptHandler::postEvent(u32 channel, ExecutionState newState)
{
    // What has happened until now still counts. News of a new acquisition are left to the board's thread: the change of
    // state that starts it isn't over yet.
    if (newState != ExecutionState::Acquiring) takeNews();
    wake(takeWhere(
        [&](UMIWaits::Wait& wait) { return wait.unit_.getChannel() == channel && wait.matchSoftwareEvent(newState); }));
}
