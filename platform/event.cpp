#include "platform/event.h"

#include <chrono>
#include <map>

namespace {

struct EventTable {
    std::mutex mutex; // also locked while the driver signals an event, so that the event isn't destroyed meanwhile
    std::map<u64, Event*> events;
    u64 last = 0;
};

EventTable& eventTable()
{
    static EventTable& table = *new EventTable;
    return table;
}

} // namespace

void LocalEvent::set()
{
    const std::lock_guard lock(mutex_);
    on_ = true;
    changed_.notify_all();
}

void LocalEvent::reset()
{
    const std::lock_guard lock(mutex_);
    on_ = false;
}

bool LocalEvent::wait(u32 milliseconds)
{
    std::unique_lock lock(mutex_);
    const auto isOn = [this] { return on_; };
    if (milliseconds == forever)
        changed_.wait(lock, isOn);
    else if (!changed_.wait_for(lock, std::chrono::milliseconds(milliseconds), isOn))
        return false;
    if (kind_ == Kind::pulse) on_ = false;
    return true;
}

Event::Event(Kind kind) : LocalEvent(kind)
{
    EventTable& table = eventTable();
    const std::lock_guard lock(table.mutex);
    handle_ = ++table.last;
    table.events.emplace(handle_, this);
}

Event::~Event()
{
    EventTable& table = eventTable();
    const std::lock_guard lock(table.mutex);
    table.events.erase(handle_);
}

void signalEvent(u64 handle, bool on)
{
    EventTable& table = eventTable();
    const std::lock_guard lock(table.mutex);
    const auto found = table.events.find(handle);
    if (found != table.events.end()) on ? found->second->set() : found->second->reset();
}
