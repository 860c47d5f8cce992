/*
 * Drives one AccessManager from several threads in a fixed order and checks who gets in and when.
 * An Actor is a thread that works through a queue of tasks, so a hold stays tied to one thread
 * across steps. Steps that should finish at once go through run(), which waits for them. Steps
 * that may block go through begin(), whose future shows whether they are still waiting. Pauses
 * between the steps let a blocked call reach its place in the queue before the next one starts.
 */
#include "device/board/access_manager.h"

#include <gtest/gtest.h>

#include <chrono>
#include <deque>
#include <functional>
#include <future>
#include <string>
#include <thread>

#include "platform/thread_id.h"

namespace {

using namespace std::chrono_literals;

// A thread that does one thing after another when it is told to.
class Actor {
public:
    Actor()
    {
        // The thread starts in the constructor's body, when the queue, the mutex and the promise
        // already exist. It publishes its id before it takes any task.
        thread_ = std::thread([this] {
            id_.set_value(currentThreadId());
            for (;;) {
                std::packaged_task<void()> task = next();
                if (!task.valid()) return;
                task();
            }
        });
    }
    ~Actor()
    {
        // An empty task is the signal to stop. It queues behind the tasks already there, so those
        // still run, and the join waits for them.
        push({});
        thread_.join();
    }

    u32 id() { return idFuture_.get(); }

    // The future becomes ready when the work has returned or thrown. Dropping it doesn't wait for
    // the work.
    std::future<void> begin(std::function<void()> work)
    {
        std::packaged_task<void()> task(std::move(work));
        std::future<void> done = task.get_future();
        push(std::move(task));
        return done;
    }
    void run(std::function<void()> work) { begin(std::move(work)).get(); }

private:
    void push(std::packaged_task<void()> task)
    {
        const std::lock_guard lock(mutex_);
        tasks_.push_back(std::move(task));
        changed_.notify_one();
    }
    std::packaged_task<void()> next()
    {
        std::unique_lock lock(mutex_);
        changed_.wait(lock, [this] { return !tasks_.empty(); });
        std::packaged_task<void()> task = std::move(tasks_.front());
        tasks_.pop_front();
        return task;
    }

    std::mutex mutex_;
    std::condition_variable changed_;
    std::deque<std::packaged_task<void()>> tasks_;
    std::promise<u32> id_;
    // Must stay below id_, which has to exist first. It is shared so that id() can be called
    // repeatedly.
    std::shared_future<u32> idFuture_ = id_.get_future().share();
    std::thread thread_;
};

bool isDone(std::future<void>& work)
{
    return work.wait_for(0s) == std::future_status::ready;
}

// Long enough for a thread to reach the lock that it will block on.
void letItBlock()
{
    std::this_thread::sleep_for(20ms);
}

} // namespace

TEST(AccessManagerThreads, AdmitsInTheOrderOfAsking)
{
    AccessManager access;
    Actor a, b, c, d;
    std::string order;
    // The name is captured by value because the parameter is gone when the task runs. The string
    // needs no lock of its own, as it is changed while the hold is exclusive.
    const auto enter = [&](char name) {
        return [&, name] {
            access.acquireExclusive();
            order += name;
            access.release();
        };
    };
    a.run([&] {
        access.acquireExclusive();
        access.acquireExclusive();
    });
    auto first = b.begin(enter('b'));
    letItBlock();
    auto second = c.begin(enter('c'));
    letItBlock();
    auto third = d.begin(enter('d'));
    letItBlock();
    a.run([&] { access.release(); });
    letItBlock();
    EXPECT_EQ(order, "") << "one level is left";
    a.run([&] { access.release(); });
    first.get(), second.get(), third.get();
    EXPECT_EQ(order, "bcd");
}

TEST(AccessManagerThreads, HandsTheHoldToAThreadThatHasYetToAskThatWaitsOrThatHasParkedItsOwn)
{
    AccessManager access;
    Actor giver, target, other;

    // Has yet to ask: its first acquisition is the hold that it was given.
    giver.run([&] { access.acquireExclusive(); });
    auto handed = giver.begin([&] { access.handOver(target.id()); });
    letItBlock();
    auto queued = other.begin([&] { access.acquireExclusive(); });
    letItBlock();
    // The acquisition takes over the given level and adds none: a single release ends the giver's
    // wait.
    target.run([&] { access.acquireExclusive(); });
    EXPECT_FALSE(isDone(handed));
    target.run([&] { access.release(); });
    handed.get();
    letItBlock();
    EXPECT_FALSE(isDone(queued)) << "the giver comes before those who wait";

    // Waits in the queue, behind another.
    auto waiting = target.begin([&] { access.acquireExclusive(); });
    letItBlock();
    // The target passes the other thread, which has been waiting longer.
    handed = giver.begin([&] { access.handOver(target.id()); });
    waiting.get();
    EXPECT_FALSE(isDone(queued));

    // Parks what it was given: the giver goes on, and the hold can be handed back to the sleeper.
    target.run([&] { access.suspend(); });
    handed.get();
    handed = giver.begin([&] { access.handOver(target.id()); });
    letItBlock();
    EXPECT_FALSE(isDone(handed));
    target.run([&] {
        access.resume();
        access.release();
    });
    handed.get();
    giver.run([&] { access.release(); });
    queued.get();
    other.run([&] { access.release(); });
}

TEST(AccessManagerThreads, TakesParkedLevelsBackWhole)
{
    AccessManager access;
    Actor a, b;
    a.run([&] {
        access.acquireExclusive();
        access.acquireExclusive();
        access.suspend();
    });
    b.run([&] { access.acquireExclusive(); });
    auto resumed = a.begin([&] { access.resume(); });
    letItBlock();
    EXPECT_FALSE(isDone(resumed));
    b.run([&] { access.release(); });
    resumed.get();
    // The two parked levels came back together, so this thread gets in after the second release,
    // not after the first.
    auto entered = b.begin([&] { access.acquireExclusive(); });
    a.run([&] { access.release(); });
    letItBlock();
    EXPECT_FALSE(isDone(entered));
    a.run([&] { access.release(); });
    entered.get();
    b.run([&] { access.release(); });
}

// A hold given to a thread that gives it up again before it asked must not stay with it.
TEST(AccessManagerThreads, GivesUpAHoldThatWasNeverTakenOver)
{
    AccessManager access;
    Actor giver, target;
    giver.run([&] { access.acquireExclusive(); });
    auto handed = giver.begin([&] { access.handOver(target.id()); });
    letItBlock();
    // Were resume() to wait for the hold here, run() would never return, because the giver has it
    // back by then.
    target.run([&] {
        access.suspend();
        access.resume();
    });
    handed.get();
    giver.run([&] {
        access.handOver(currentThreadId()); // to itself: nothing
        access.release();
    });
    target.run([&] {
        access.acquireExclusive();
        access.release();
    });
}
