#include "platform/event.h"

#include <chrono>
#include <condition_variable>
#include <map>
#include <mutex>

struct EventState {
    const Event::Kind kind;
    std::mutex mutex;
    std::condition_variable changed;
    bool on = false;

    void turn(bool to)
    {
        const std::lock_guard lock(mutex);
        on = to;
        if (on) changed.notify_all();
    }
};

namespace {

struct EventTable {
    std::mutex mutex;
    std::map<u64, std::shared_ptr<EventState>> events;
    u64 last = 0;
};

EventTable& eventTable()
{
    static EventTable& table = *new EventTable;
    return table;
}

} // namespace

Event::Event(Kind kind) : state_(new EventState{kind})
{
    EventTable& table = eventTable();
    const std::lock_guard lock(table.mutex);
    handle_ = ++table.last;
    table.events.emplace(handle_, state_);
}

Event::~Event()
{
    EventTable& table = eventTable();
    const std::lock_guard lock(table.mutex);
    table.events.erase(handle_);
}

void Event::set()
{
    state_->turn(true);
}
void Event::reset()
{
    state_->turn(false);
}

bool Event::wait(u32 milliseconds)
{
    std::unique_lock lock(state_->mutex);
    const auto isOn = [this] { return state_->on; };
    if (milliseconds == forever)
        state_->changed.wait(lock, isOn);
    else if (!state_->changed.wait_for(lock, std::chrono::milliseconds(milliseconds), isOn))
        return false;
    if (state_->kind == Kind::pulse) state_->on = false;
    return true;
}

void signalEvent(u64 handle, bool on)
{
    std::shared_ptr<EventState> state;
    {
        EventTable& table = eventTable();
        const std::lock_guard lock(table.mutex);
        const auto found = table.events.find(handle);
        if (found == table.events.end()) return;
        state = found->second;
    }
    state->turn(on);
}
