#include "device/board/interrupt_handler.h"

#include "platform/thread_id.h"
#include "runtime/kernel_channel.h"
#include "runtime/process.h"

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
    if (channel < listeners_.size()) listeners_[channel] = listener;
}

void UserModeInterruptHandler::run()
{
    for (;;) {
        interrupt_.wait(forever);
        const AccessHold hold(board_);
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
        if (listeners_[channel]) listeners_[channel]->handleNews(snapshot.units[channel]);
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
        board_.handOver(thread);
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

    board_.suspend();
    const bool inTime = condition.woken_.wait(milliseconds);
    board_.resume();

    status = condition.status_;
    if (!inTime) {
        waits_.remove(&condition); // unless it has been woken in this very moment
        status.fail(platformStatus::timeout);
    }
    condition.finish(status);
    if (condition.isUnitClosed())
        status.replace(GRABIX_ERROR_INVALID_INTERFACE);
    else if (status.failed() && condition.acceptOnTimeout(status))
        status = Status();
}

void UserModeInterruptHandler::postEvent(u32 channel, ExecutionState newState)
{
    // What has happened until now still counts. News of a new acquisition are left to the board's thread: the change of
    // state that starts it isn't over yet.
    if (newState != ExecutionState::Acquiring) takeNews();
    wake(
        takeWhere([&](UMIWaits::Wait& wait) { return wait.channel_ == channel && wait.matchSoftwareEvent(newState); }));
}
