#include "runtime/process.h"

#include <pthread.h>

#include <atomic>
#include <csignal>
#include <mutex>

namespace {

std::atomic<bool> killed{false}, detaching{false};

thread_local int exportDepth = 0;
thread_local int callersCancelState = PTHREAD_CANCEL_DISABLE;

// A new thread takes the mask of the one that starts it, and so never runs without.
class BlockedSignals {
public:
    BlockedSignals()
    {
        sigset_t blocked;
        sigfillset(&blocked);
        for (const int fault : {SIGSEGV, SIGBUS, SIGFPE, SIGILL, SIGTRAP, SIGSYS}) sigdelset(&blocked, fault);
        pthread_sigmask(SIG_SETMASK, &blocked, &before_);
    }
    ~BlockedSignals() { pthread_sigmask(SIG_SETMASK, &before_, nullptr); }
    BlockedSignals(const BlockedSignals&) = delete;

private:
    sigset_t before_;
};

} // namespace

std::thread startThread(std::function<void()> body)
{
    static std::once_flag once;
    std::call_once(once, [] { pthread_atfork(nullptr, nullptr, [] { killed = true; }); });
    const BlockedSignals blocked;
    return std::thread(std::move(body));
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
    pthread_setcancelstate(exportDepth == 1 ? callersCancelState : PTHREAD_CANCEL_DISABLE, &before_);
}

CancellableSleep::~CancellableSleep()
{
    pthread_setcancelstate(before_, nullptr);
}
