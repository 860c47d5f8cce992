// Work that is done at the end of a scope, also when memory runs out in it or its thread is cancelled.
#pragma once

#include <utility>

template <class Work>
class ScopeExit {
public:
    explicit ScopeExit(Work work) : work_(std::move(work)) {} // which must not throw
    ~ScopeExit() { work_(); }
    ScopeExit(const ScopeExit&) = delete;

private:
    Work work_;
};
