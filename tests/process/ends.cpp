// Ways in which a process ends, or forks, with the library at work. Each runs in a process of its own, which must end
// within moments and return 0, whatever the library's threads are doing. An argument picks one, to debug it.
#include <pthread.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <atomic>
#include <chrono>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <thread>

#include "grabix/configuration.h"
#include "grabix/grabix.h"
#include "grabix/tools.h"
#include "simulator/control.h"

namespace {

void require(bool condition, const char* what)
{
    if (condition) return;
    std::fprintf(stderr, "Not so: %s\n", what);
    std::_Exit(1);
}
#define REQUIRE(condition) require(condition, #condition)

constexpr unsigned longestLife = 300; // seconds. One or two would do on an idle computer without sanitizers.

u32 board, session;

void open()
{
    REQUIRE(imgInterfaceOpen("boardIndex:0", &board) == 0);
    REQUIRE(imgSessionOpen(board, &session) == 0);
    REQUIRE(imgSetAttribute2(session, IMG_ATTR_FRAMEWAIT_MSEC, longestLife * 1000) == 0);
}

void startGrabbing()
{
    open();
    REQUIRE(imgGrabSetup(session, 1) == 0);
    REQUIRE(imgSessionWaitBuffer(session, 1, longestLife * 1000) == 0);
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

// A slow disk, and whether it has begun to work.
std::atomic<bool> isStoring{false};
std::atomic<useconds_t> diskDelay{20'000};
extern "C" __attribute__((visibility("default"))) int fsync(int)
{
    isStoring = true;
    usleep(diskDelay);
    return 0;
}

// Runs after the library's own end: so does whatever was registered before the library was loaded. The system's first
// functions run before that, and a handler without a module of its own isn't brought forward with the program's.
extern "C" int __cxa_atexit(void (*)(void*), void*, void*);
void (*afterTheLibrary)() = [] {};
void registerLastWords(int, char**, char**)
{
    __cxa_atexit([](void*) { afterTheLibrary(); }, nullptr, nullptr);
}
__attribute__((section(".preinit_array"), used)) auto* const beforeAnyLibrary = registerLastWords;

// ---- The ways -----------------------------------------------------------------------------------------------------

// The board is closed, but a clean-up of the program's, or a callback that is still at work, can read its images.
void whileAcquiring()
{
    static void* ring[2];
    static u32 size;
    open();
    REQUIRE(imgSessionGetBufferSize(session, &size) == 0);
    REQUIRE(imgRingSetup(session, 2, ring, 0, 1) == 0);
    REQUIRE(imgSessionWaitBuffer(session, 1, longestLife * 1000) == 0);
    afterTheLibrary = [] {
        u32 boards = 1;
        REQUIRE(grabixuGetNumOpenedInterfaces(&boards) == 0 && boards == 0);
        for (void* image : ring) {
            const volatile u8* const pixels = static_cast<u8*>(image);
            for (u32 i = 0; i < size; i += 64) (void)+pixels[i];
            REQUIRE(imgDisposeBuffer(image) == 0);
        }
    };
}

void whileStoringSettings()
{
    static std::atomic<i32> result{1};
    REQUIRE(imgInterfaceOpen("img0", &board) == 0);
    isStoring = false;
    std::thread([] { result = grabixuStoreConfiguration(board, "stored.qif"); }).detach();
    while (!isStoring) std::this_thread::yield();
    afterTheLibrary = [] {
        REQUIRE(result == 1); // what the thread would use next is gone
        while (result == 1) usleep(1000);
        REQUIRE(result == 0);
    };
}

// The library waits for the disk. Until the file is written, no other thread may use the program's globals either.
void whileStoringToASlowDisk()
{
    static std::atomic<bool> returnedTooEarly{false};
    REQUIRE(imgInterfaceOpen("img0", &board) == 0);
    isStoring = false;
    diskDelay = 1'500'000;
    std::thread([] { grabixuStoreConfiguration(board, "stored.qif"); }).detach();
    while (!isStoring) std::this_thread::yield();
    std::atexit([] {
        std::thread([] {
            usleep(50'000); // the library's end has begun
            u32 count;
            imgGetNumBoards(&count);
            returnedTooEarly = true;
        }).detach();
    });
    afterTheLibrary = [] { REQUIRE(!returnedTooEarly); };
}

// A plug-in's camera threads may still be closing their cameras, one after another. They are all held back for the same
// second, not for one second each.
void whileAPlugInClosesItsCameras()
{
    open();
    afterTheLibrary = [] {
        using namespace std::chrono;
        const auto start = steady_clock::now();
        for (int camera = 0; camera < 8; ++camera) std::thread([] { imgClose(board, 1); }).join();
        REQUIRE(steady_clock::now() - start < 4s);
    };
}

// The end wakes them, but they don't come back to a program that has destroyed its globals.
void whileThreadsWaitForImages()
{
    static std::atomic<int> returned{0};
    startGrabbing();
    const auto callback = [](u32, i32, u32, u32, void*) -> u32 { return ++returned; };
    REQUIRE(imgSessionWaitSignalAsync2(session, GRABIX_SIGNAL_STATUS, GRABIX_ACQUISITION_DONE, 0, callback, nullptr) ==
            0);
    std::thread([] {
        imgSessionWaitBuffer(session, 1'000'000, 1'000'000);
        ++returned;
    }).detach();
    usleep(50'000);
    afterTheLibrary = [] {
        usleep(50'000);
        REQUIRE(returned == 0);
    };
}

// Not allowed, but programs do it.
void fromASignalHandlerInAWait()
{
    startGrabbing();
    std::signal(SIGINT, [](int) { std::exit(0); });
    std::thread([waiting = pthread_self()] {
        usleep(100'000);
        pthread_kill(waiting, SIGINT);
    }).detach();
    imgSessionWaitBuffer(session, 1'000'000, 1'000'000);
    sleepForEver();
}

// No thread of the library's takes a signal that the program waits for, though it blocks it only later.
void onASignalThatItWaitsFor()
{
    startGrabbing();
    const auto callback = [](u32, i32, u32, u32, void*) -> u32 { return 1; };
    REQUIRE(imgSessionWaitSignalAsync2(session, GRABIX_SIGNAL_STATUS, GRABIX_BUFFER_DONE, 0, callback, nullptr) == 0);
    sigset_t signals;
    sigemptyset(&signals);
    sigaddset(&signals, SIGTERM);
    pthread_sigmask(SIG_BLOCK, &signals, nullptr);
    kill(getpid(), SIGTERM);
    usleep(50'000);
    int taken = 0;
    REQUIRE(sigwait(&signals, &taken) == 0 && taken == SIGTERM);
}

// The snap is stopped and its region taken back, as after an error.
void afterCancellingAThreadThatWaits()
{
    open();
    REQUIRE(imgSessionTriggerConfigure(session, GRABIX_LINE_EXTERNAL_0, GRABIX_ACTIVE_HIGH, longestLife * 1000,
                                       GRABIX_TRIGGER_START) == 0);
    const auto snap = [](void*) -> void* {
        void* image = nullptr;
        imgSnapArea(session, &image, 0, 0, 16, 16, 0);
        return nullptr;
    };
    pthread_t thread;
    void* result = nullptr;
    REQUIRE(pthread_create(&thread, nullptr, snap, nullptr) == 0);
    REQUIRE(pthread_cancel(thread) == 0 && pthread_join(thread, &result) == 0 && result == PTHREAD_CANCELED);
    u32 height = 0;
    REQUIRE(imgGetAttribute(session, IMG_ATTR_ROI_HEIGHT, &height) == 0 && height != 16);
    REQUIRE(imgSessionTriggerClear(session) == 0);
    void* image = nullptr;
    REQUIRE(imgSnap(session, &image) == 0);
}

void withoutAFreeDescriptor()
{
    open();
    rlimit before;
    REQUIRE(getrlimit(RLIMIT_NOFILE, &before) == 0);
    const rlimit none{0, before.rlim_max};
    u32 size = 0;
    REQUIRE(imgSessionGetBufferSize(session, &size) == 0);
    std::vector<u8> own(size);
    void* image = own.data();
    char text[255];
    REQUIRE(imgSnap(session, &image) == 0); // sanitizers need a descriptor for what they meet first
    REQUIRE(setrlimit(RLIMIT_NOFILE, &none) == 0);
    REQUIRE(imgSnap(session, &image) == 0);
    REQUIRE(imgShowError(0, text) == 0);
    REQUIRE(setrlimit(RLIMIT_NOFILE, &before) == 0);

    // A store needs the last one for its lock.
    REQUIRE(grabixuStoreConfiguration(session, "stored.qif") == 0);
    const int lowestFree = dup(STDERR_FILENO);
    close(lowestFree);
    const rlimit last{static_cast<rlim_t>(lowestFree) + 1, before.rlim_max};
    REQUIRE(setrlimit(RLIMIT_NOFILE, &last) == 0);
    REQUIRE(grabixuStoreConfiguration(session, "stored.qif") == GRABIX_ERROR_OUT_OF_MEMORY);
    REQUIRE(setrlimit(RLIMIT_NOFILE, &before) == 0);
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

// No board is open, and the library has no thread yet.
void withChildrenOfAProcessThatAsks()
{
    std::atomic<bool> done{false};
    std::thread busy([&] {
        for (u32 count; !done;) imgGetNumBoards(&count);
    });
    for (int i = 0; i < 50; ++i) {
        const int status = runInChild([] {
            u32 count = 0;
            const i32 result = imgGetNumBoards(&count);
            std::_Exit(result == 0 ? count == 0 : result != GRABIX_ERROR_CANNOT_PERFORM);
        });
        REQUIRE(status == 0);
    }
    done = true;
    busy.join();
}

void withAChildThatExits()
{
    startGrabbing();
    REQUIRE(runInChild([] {}) == 0);
}

void withAChildThatAcquires()
{
    open();
    REQUIRE(imgClose(board, 1) == 0); // and the threads that this took have ended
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
    {"while_storing_settings", whileStoringSettings},
    {"while_storing_to_a_slow_disk", whileStoringToASlowDisk},
    {"while_a_plug_in_closes_its_cameras", whileAPlugInClosesItsCameras},
    {"while_threads_wait_for_images", whileThreadsWaitForImages},
    {"from_a_signal_handler_in_a_wait", fromASignalHandlerInAWait},
    {"on_a_signal_that_it_waits_for", onASignalThatItWaitsFor},
    {"after_cancelling_a_thread_that_waits", afterCancellingAThreadThatWaits},
    {"without_a_free_descriptor", withoutAFreeDescriptor},
    {"from_a_callback", fromACallback},
    {"while_a_callback_stays", whileACallbackStays},
    {"while_the_main_thread_waits", whileTheMainThreadWaits},
    {"while_reading_a_silent_port", whileReadingASilentPort},
    {"while_others_open_and_close", whileOthersOpenAndClose},
    {"with_children_of_a_busy_process", withChildrenOfABusyProcess},
    {"with_children_of_a_process_that_asks", withChildrenOfAProcessThatAsks},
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
