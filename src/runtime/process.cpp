#include "runtime/process.h"

#include <pthread.h>

#include <atomic>
#include <mutex>

namespace {

std::atomic<bool> killed{false}, detaching{false};

} // namespace

void noteThreadStart()
{
    static std::once_flag once;
    std::call_once(once, [] { pthread_atfork(nullptr, nullptr, [] { killed = true; }); });
}

bool wereThreadsKilled()
{
    return killed;
}

void noteProcessEnd()
{
    detaching = true;
}

bool isProcessDetaching()
{
    return detaching;
}
