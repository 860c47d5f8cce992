// What the library must know of the process that it lives in.
#pragma once

#include <functional>
#include <thread>

// Threads don't survive a fork. In a child process the library's own are gone, and whatever a thread held in the
// library is held for ever, so exports refuse to work there. When no thread was at work, the child can use the library.
bool wereThreadsKilled();

// As long as this lives the thread counts as one at work.
class AtWork {
public:
    AtWork();
    ~AtWork();
    AtWork(const AtWork&) = delete;
};

// Every thread of the library starts here. It blocks all signals but those of its own faults: they are the program's.
std::thread startThread(std::function<void()> body);

// The thread is inside an export as long as this lives, and can't be cancelled there.
class ExportCall {
public:
    ExportCall();
    ~ExportCall();
    ExportCall(const ExportCall&) = delete;
};
bool isInsideExport();

// The exception: around a sleep from which everything above can be unwound, the thread can be cancelled as it could
// outside the library.
class CancellableSleep {
public:
    CancellableSleep();
    ~CancellableSleep();
    CancellableSleep(const CancellableSleep&) = delete;

private:
    int before_;
};

// Files are written while no board is held, so closing the boards doesn't wait for what a thread stores as long as this
// lives. The end of the process does, some seconds at most.
class StoreCall {
public:
    StoreCall();
    ~StoreCall();
    StoreCall(const StoreCall&) = delete;

private:
    const ExportCall call_; // ends last, for it may keep the thread
};

// Between these two no other begins: a thread may store on and on, from memory that the program's end has freed.
void finishStores();
void admitStores();

// The process is about to end, though other threads may still call the library.
void noteProcessEnd();
bool isProcessDetaching();
