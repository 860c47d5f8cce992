#include "runtime/process.h"

#include <pthread.h>

#include <atomic>
#include <mutex>

#include "platform/threads.h"

namespace {

std::atomic<bool> killed{false}, detaching{false};

thread_local int exportDepth = 0;
thread_local int callersCancelState = PTHREAD_CANCEL_DISABLE;

} // namespace

std::thread startThread(std::function<void()> body)
{
    static std::once_flag once;
    std::call_once(once, [] { pthread_atfork(nullptr, nullptr, [] { killed = true; }); });
    return startBackgroundThread(std::move(body));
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

ExportCall::ExportCall()
{
    if (exportDepth++ == 0) pthread_setcancelstate(PTHREAD_CANCEL_DISABLE, &callersCancelState);
}

ExportCall::~ExportCall()
{
    if (--exportDepth == 0) pthread_setcancelstate(callersCancelState, nullptr);
}

bool isInsideExport()
{
    return exportDepth > 0;
}

CancellableSleep::CancellableSleep()
{
    pthread_setcancelstate(callersCancelState, &before_);
}

CancellableSleep::~CancellableSleep()
{
    pthread_setcancelstate(before_, nullptr);
}
