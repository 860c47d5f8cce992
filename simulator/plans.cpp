#include "simulator/plans.h"

#include <algorithm>
#include <utility>

namespace simulator {

Plans& Plans::get()
{
    static Plans& plans = *new Plans;
    return plans;
}

void Plans::failRequest(u32 id, i32 status, u32 nth)
{
    const std::lock_guard lock(lock_);
    failures_.push_back({id, status, std::max(nth, 1u)});
}

i32 Plans::takePlannedError(u32 id)
{
    const std::lock_guard lock(lock_);
    i32 status = 0;
    for (Failure& failure : failures_)
        if (failure.id == id && --failure.requests == 0) status = failure.status;
    std::erase_if(failures_, [](const Failure& failure) { return failure.requests == 0; });
    return status;
}

void Plans::startTrace()
{
    const std::lock_guard lock(lock_);
    tracing_ = true;
    trace_.clear();
}

bool Plans::isTracing() const
{
    const std::lock_guard lock(lock_);
    return tracing_;
}

void Plans::trace(TracedRequest request)
{
    const std::lock_guard lock(lock_);
    if (tracing_) trace_.push_back(std::move(request));
}

std::vector<TracedRequest> Plans::takeTrace()
{
    const std::lock_guard lock(lock_);
    tracing_ = false;
    return std::exchange(trace_, {});
}

void Plans::forget()
{
    const std::lock_guard lock(lock_);
    failures_.clear();
    tracing_ = false;
    trace_.clear();
}

} // namespace simulator
