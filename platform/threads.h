// Threads that work in the background of somebody else's program.
#pragma once

#include <pthread.h>

#include <csignal>
#include <thread>
#include <utility>

// Where the library is loaded with dlopen, an ordinary thread_local is allocated at each thread's first use, and the
// process is aborted when that fails. This kind is there from the thread's start.
#define STATIC_THREAD_LOCAL [[gnu::tls_model("initial-exec")]] thread_local

// It blocks all signals but those of its own faults: they are the program's, which may want to wait for them.
template <class Body>
std::thread startBackgroundThread(Body body)
{
    // A new thread takes the mask of the one that starts it, and so never runs without.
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
