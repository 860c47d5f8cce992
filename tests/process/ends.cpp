// Ways in which a process ends, or forks, with the library at work. Each runs in a process of its own, which must end
// within moments and return 0, whatever the library's threads are doing. An argument picks one, to debug it.
#include <sys/wait.h>
#include <unistd.h>

#include <atomic>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <thread>

#include "grabix/grabix.h"
#include "simulator/control.h"

namespace {

void require(bool condition, const char* what)
{
    if (condition) return;
    std::fprintf(stderr, "Not so: %s\n", what);
    std::_Exit(1);
}
#define REQUIRE(condition) require(condition, #condition)

constexpr unsigned longestLife = 20; // seconds; sanitizers are slow. One or two would do without them.

u32 board, session;

void open()
{
    REQUIRE(imgInterfaceOpen("boardIndex:0", &board) == 0);
    REQUIRE(imgSessionOpen(board, &session) == 0);
}

void startGrabbing()
{
    open();
    REQUIRE(imgGrabSetup(session, 1) == 0);
    REQUIRE(imgSessionWaitBuffer(session, 1, 5000) == 0);
}

[[noreturn]] void sleepForEver()
{
    for (;;) pause();
}

// The exit status of a child that runs the function.
template <class Function>
int runInChild(Function function)
{
    const pid_t child = fork();
    if (child == 0) {
        alarm(longestLife);
        function();
        std::exit(0);
    }
    int status = -1;
    REQUIRE(waitpid(child, &status, 0) == child);
    return status;
}

// ---- The ways -----------------------------------------------------------------------------------------------------

void whileAcquiring()
{
    startGrabbing();
}

void fromACallback()
{
    startGrabbing();
    const auto leave = [](u32, i32, u32, u32, void*) -> u32 { std::exit(0); };
    REQUIRE(imgSessionWaitSignalAsync2(session, GRABIX_SIGNAL_STATUS, GRABIX_BUFFER_DONE, 0, leave, nullptr) == 0);
    sleepForEver();
}

void whileACallbackStays()
{
    static std::atomic<bool> called{false};
    startGrabbing();
    const auto stay = [](u32, i32, u32, u32, void*) -> u32 {
        called = true;
        sleepForEver();
    };
    REQUIRE(imgSessionWaitSignalAsync2(session, GRABIX_SIGNAL_STATUS, GRABIX_BUFFER_DONE, 0, stay, nullptr) == 0);
    while (!called) std::this_thread::yield();
}

void whileTheMainThreadWaits()
{
    startGrabbing();
    std::thread([] {
        usleep(50'000);
        std::exit(0);
    }).detach();
    imgSessionWaitBuffer(session, 1'000'000, 1'000'000);
    sleepForEver();
}

void whileReadingASilentPort()
{
    open();
    std::thread([] {
        u8 answer[8];
        u32 size = sizeof answer;
        imgSessionSerialReadBytes(session, answer, &size, 0xFFFFFFFF);
        sleepForEver();
    }).detach();
    usleep(50'000);
}

void whileOthersOpenAndClose()
{
    static const char* const names[] = {"boardIndex:0", "boardIndex:1", "boardIndex:2", "boardIndex:3"};
    for (const char* name : names)
        std::thread([name] {
            for (;;) {
                u32 id;
                if (imgInterfaceOpen(name, &id) == 0) imgClose(id, 1);
            }
        }).detach();
    usleep(50'000);
}

// The child has none of the library's threads, and other threads may have held any of its locks.
void withChildrenOfABusyProcess()
{
    startGrabbing();
    std::atomic<bool> done{false};
    std::thread busy([&] {
        while (!done) {
            u32 list, value;
            void* buffer = nullptr;
            imgCreateBufList(1, &list);
            imgDisposeBufList(list, 1);
            imgCreateBuffer(session, GRABIX_SYSTEM_MEMORY, 100, &buffer);
            imgDisposeBuffer(buffer);
            imgGetAttribute(session, IMG_ATTR_LAST_VALID_FRAME, &value);
        }
    });
    for (int i = 0; i < 10; ++i) {
        const int status = runInChild([] {
            u32 id;
            void* image = nullptr;
            REQUIRE(imgSnap(session, &image) < 0);
            REQUIRE(imgInterfaceOpen("boardIndex:1", &id) < 0);
            REQUIRE(imgCreateBufList(1, &id) < 0);
            REQUIRE(imgCreateBuffer(session, GRABIX_SYSTEM_MEMORY, 100, &image) < 0);
            REQUIRE(imgDisposeBuffer(&id) < 0);
            REQUIRE(imgClose(board, 1) < 0);
            std::_Exit(0); // what isn't the library's may hang in such a child
        });
        REQUIRE(status == 0);
    }
    done = true;
    busy.join();
    REQUIRE(imgClose(board, 1) == 0); // children took nothing away
}

void withAChildThatExits()
{
    startGrabbing();
    REQUIRE(runInChild([] {}) == 0);
}

void withAChildThatAcquires()
{
    const int status = runInChild([] {
        void* image = nullptr;
        open();
        REQUIRE(imgSnap(session, &image) == 0);
    });
    REQUIRE(status == 0);
}

constexpr struct {
    const char* name;
    void (*run)();
} ways[] = {
    {"while_acquiring", whileAcquiring},
    {"from_a_callback", fromACallback},
    {"while_a_callback_stays", whileACallbackStays},
    {"while_the_main_thread_waits", whileTheMainThreadWaits},
    {"while_reading_a_silent_port", whileReadingASilentPort},
    {"while_others_open_and_close", whileOthersOpenAndClose},
    {"with_children_of_a_busy_process", withChildrenOfABusyProcess},
    {"with_a_child_that_exits", withAChildThatExits},
    {"with_a_child_that_acquires", withAChildThatAcquires},
};

} // namespace

int main(int count, char** arguments)
{
    int failures = 0;
    for (const auto& way : ways) {
        if (count == 1) {
            const int status = runInChild([&] { execl("/proc/self/exe", arguments[0], way.name, nullptr); });
            if (status == 0) continue;
            std::fprintf(stderr, "%s: %s %d\n", way.name, WIFSIGNALED(status) ? "signal" : "status",
                         WIFSIGNALED(status) ? WTERMSIG(status) : WEXITSTATUS(status));
            ++failures;
        } else if (std::strcmp(arguments[1], way.name) == 0) {
            way.run();
        }
    }
    return failures;
}
