#include "runtime/thread_pool.h"

#include <condition_variable>
#include <cstdio>
#include <deque>
#include <exception>
#include <mutex>
#include <system_error>

#include "runtime/process.h"

namespace {

constexpr int firstWorkers = 12;

// An application's callback may throw anything, or end its thread.
void carryOut(const ThreadPoolRequest& request)
{
    try {
        request();
    } catch (const std::exception& error) {
        std::fprintf(stderr, "grabix: a background request failed: %s\n", error.what());
    } catch (...) {
        if (!std::current_exception()) throw; // no exception of C++: the thread is ending
        std::fprintf(stderr, "grabix: a background request failed\n");
    }
}

class ThreadPool {
public:
    void post(ThreadPoolRequest request)
    {
        const std::lock_guard lock(mutex_);
        if (!started_) {
            // Not while the library loads: a program that forks then would lose them.
            started_ = true;
            addFirstThreads();
        }
        if (idle_ == 0) addThread();
        queue_.push_back(std::move(request));
        --idle_;
        pending_.notify_one();
    }

private:
    // As many as the system gives. The missing ones are made up for when they are needed.
    void addFirstThreads()
    {
        try {
            for (int i = 0; i < firstWorkers; ++i) addThread();
        } catch (const std::system_error&) {
        }
    }

    void addThread()
    {
        startThread([this] { run(); }).detach();
        ++idle_;
    }

    void run()
    {
        std::unique_lock lock(mutex_);
        for (;;) {
            pending_.wait(lock, [this] { return !queue_.empty(); });
            ThreadPoolRequest request = std::move(queue_.front());
            queue_.pop_front();
            lock.unlock();
            carryOut(request);
            request = nullptr; // what it held may use the pool as it goes
            lock.lock();
            ++idle_;
        }
    }

    std::mutex mutex_;
    std::condition_variable pending_;
    std::deque<ThreadPoolRequest> queue_;
    int idle_ = 0; // workers that no queued or running request has claimed
    bool started_ = false;
};

} // namespace

void postThreadPoolRequest(ThreadPoolRequest request, Status& status)
{
    if (status.failed()) return;
    try {
        static ThreadPool& pool = *new ThreadPool;
        pool.post(std::move(request));
    } catch (const std::system_error&) {
        status.fail(GRABIX_ERROR_NO_SYSTEM_RESOURCES);
    } catch (const std::bad_alloc&) {
        status.fail(platformStatus::outOfMemory);
    }
}
