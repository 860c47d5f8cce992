#include "device/board/interrupt_handler.h"

#include <cassert>

#include "platform/thread_id.h"
#include "runtime/kernel_channel.h"
#include "runtime/process.h"
#include "runtime/scope_exit.h"

UserModeInterruptHandler::UserModeInterruptHandler(AccessManager& board, u32 device, Status& status)
    : board_(board), device_(device)
{
    thread_ = startThread([this] { run(); });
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
        const AccessHold hold(board_);
        stopping_ = true;
    }
    interrupt_.set();
    thread_.join();
}

void UserModeInterruptHandler::setListener(u32 channel, NewsListener* listener)
{
    assert(board_.isHeld());
    if (channel < listeners_.size()) listeners_[channel] = listener;
}

// Taking news needs no memory, and a change of state reports the lack of it by its status: nothing is thrown here.
void UserModeInterruptHandler::run()
{
    for (;;) {
        interrupt_.wait(forever);
        const AccessHold hold(board_);
        if (stopping_) return;
        takeNews();
    }
}

// All waits are asked before the first of them ends, for its thread may change anything.
void UserModeInterruptHandler::takeNews()
{
    assert(board_.isHeld());
    constexpr u8 andClear = 1;
    InterruptStatusSnapshot snapshot;
    Status ignored;
    kernelReadInterruptStatus(device_, andClear, &snapshot, ignored);
    Waits fulfilled;
    waits_.moveTo(fulfilled, [&](UMIWaits::Wait& wait) { return wait.matchSnapshot(snapshot); });
    for (u32 channel = 0; channel < snapshot.units.size(); ++channel)
        if (listeners_[channel]) listeners_[channel]->handleNews(snapshot.units[channel]);
    wake(fulfilled);
}

// The threads that are still to come can't get the board meanwhile, so their waits stay where they are.
void UserModeInterruptHandler::wake(Waits& fulfilled)
{
    while (UMIWaits::Wait* const wait = fulfilled.takeFront()) {
        const u32 thread = wait->thread_;
        wait->woken_.set();
        board_.handOver(thread);
    }
}

void UserModeInterruptHandler::wait(UMIWaits::Wait& condition, u32 milliseconds, Status& status)
{
    assert(board_.isHeld());
    if (status.failed() || !condition.arm(status)) return;
    {
        const ScopeExit finish([&] { condition.finish(status); });
        if (status.failed()) return status.replace(GRABIX_ERROR_OUT_OF_MEMORY); // an arm that has begun all the same
        const bool inTime = sleep(condition, milliseconds);
        status = condition.status_;
        if (!inTime) status.fail(platformStatus::timeout);
    }
    if (condition.isUnitClosed())
        status.replace(GRABIX_ERROR_INVALID_INTERFACE);
    else if (status.failed() && condition.acceptOnTimeout(status))
        status = Status();
}

// False when the time ran out.
bool UserModeInterruptHandler::sleep(UMIWaits::Wait& condition, u32 milliseconds)
{
    condition.thread_ = currentThreadId();
    waits_.pushBack(condition);
    const ScopeExit leave([&] { waits_.take(condition); }); // unless it has been woken
    const ParkedHold parked(board_);
    const CancellableSleep cancellable;
    return condition.woken_.wait(milliseconds);
}

void UserModeInterruptHandler::postEvent(u32 channel, ExecutionState newState)
{
    assert(board_.isHeld());
    // What has happened until now still counts. News of a new acquisition are left to the board's thread: the change of
    // state that starts it isn't over yet.
    if (newState != ExecutionState::Acquiring) takeNews();
    Waits fulfilled;
    waits_.moveTo(fulfilled,
                  [&](UMIWaits::Wait& wait) { return wait.channel_ == channel && wait.matchSoftwareEvent(newState); });
    wake(fulfilled);
}
