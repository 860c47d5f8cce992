// Background threads of a library inside an application.
#pragma once

#include <pthread.h>

#include <csignal>
#include <thread>
#include <utility>

// Declares a thread_local variable that exists from the start of each thread. If the library is loaded with dlopen(),
// the memory of an ordinary thread_local variable is allocated when a thread first uses it. If this fails, the process
// is aborted.
#define STATIC_THREAD_LOCAL [[gnu::tls_model("initial-exec")]] thread_local

// Starts a thread that blocks all signals except those for its own faults. The other signals are meant for the
// application, which may have a thread that waits for them.
template <class Body>
std::thread startBackgroundThread(Body body)
{
    // A new thread inherits the blocked signals of the thread that starts it. So the signals are blocked here until the
    // new thread exists.
    struct Blocked {
        sigset_t before;
        Blocked()
        {
            sigset_t signals;
            sigfillset(&signals);
            for (const int fault : {SIGSEGV, SIGBUS, SIGFPE, SIGILL, SIGTRAP, SIGSYS}) sigdelset(&signals, fault);
            pthread_sigmask(SIG_SETMASK, &signals, &before);
        }
        ~Blocked() { pthread_sigmask(SIG_SETMASK, &before, nullptr); }
    } blocked;
    return std::thread(std::move(body));
}
