// Tests that a process can end or fork while the library is working. Each case runs in a process of its own, which must
// end soon and return 0, whatever the library's threads are doing. To debug a case, pass its name as an argument.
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

constexpr unsigned longestLife = 300; // in seconds; one or two are enough on an idle computer without sanitizers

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

[[noreturn]] void sleepForever()
{
    for (;;) pause();
}

// Runs the function in a child process, and returns the status from waitpid().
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

// Simulates a slow disk. `isStoring` becomes true when the library waits for the disk.
std::atomic<bool> isStoring{false};
std::atomic<useconds_t> diskDelay{20'000};
extern "C" __attribute__((visibility("default"))) int fsync(int)
{
    isStoring = true;
    usleep(diskDelay);
    return 0;
}

// `afterTheLibrary` runs after the library's exit handlers. Exit handlers run in the reverse order of their
// registration, so a function in .preinit_array registers this one before any library is initialized. The handlers of
// the program's own module run earlier. So this handler belongs to no module: the last argument of __cxa_atexit() is a
// null pointer.
extern "C" int __cxa_atexit(void (*)(void*), void*, void*);
void (*afterTheLibrary)() = [] {};
void registerFinalHandler(int, char**, char**)
{
    __cxa_atexit([](void*) { afterTheLibrary(); }, nullptr, nullptr);
}
__attribute__((section(".preinit_array"), used)) auto* const beforeAnyLibrary = registerFinalHandler;

// ---- The cases ----------------------------------------------------------------------------------------------------

// When the process ends, the library closes the board. Exit handlers of the program, and callbacks that are still
// running, can nevertheless read the images.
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
        REQUIRE(result == 1); // the thread hasn't returned to the program, whose globals have been destroyed
        while (result == 1) usleep(1000);
        REQUIRE(result == 0);
    };
}

// The library waits until the file is written. During this time, its functions mustn't return to other threads either,
// because the program's globals have been destroyed.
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
            usleep(50'000); // by then, the library has begun to shut down
            u32 count;
            imgGetNumBoards(&count);
            returnedTooEarly = true;
        }).detach();
    });
    afterTheLibrary = [] { REQUIRE(!returnedTooEarly); };
}

// While a process ends, the library's functions return to other threads only after a second. All threads wait for the
// same second, so a plug-in that closes several cameras, one after another, doesn't delay the end for several seconds.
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

// The end of the process wakes these threads, but they mustn't return to the program, whose globals have been
// destroyed.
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

// Signal handlers mustn't call std::exit, but some programs do it.
void fromASignalHandlerInAWait()
{
    startGrabbing();
    std::signal(SIGINT, [](int) { std::exit(0); });
    std::thread([waiting = pthread_self()] {
        usleep(100'000);
        pthread_kill(waiting, SIGINT);
    }).detach();
    imgSessionWaitBuffer(session, 1'000'000, 1'000'000);
    sleepForever();
}

// The threads of the library mustn't take a signal that the program waits for, even if the program blocks this signal
// only after they have started.
void afterWaitingForASignal()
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

// If a thread is cancelled during a snap, the library stops the snap and restores the region, as after an error.
void afterCancellingAThread()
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
    REQUIRE(imgSnap(session, &image) == 0); // sanitizers need a descriptor when code runs for the first time
    REQUIRE(setrlimit(RLIMIT_NOFILE, &none) == 0);
    REQUIRE(imgSnap(session, &image) == 0);
    REQUIRE(imgShowError(0, text) == 0);
    REQUIRE(setrlimit(RLIMIT_NOFILE, &before) == 0);

    // Storing needs one descriptor for the lock of the folder, and another one for a file. So it fails if only one is
    // free.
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
    sleepForever();
}

void whileACallbackRuns()
{
    static std::atomic<bool> called{false};
    startGrabbing();
    const auto stay = [](u32, i32, u32, u32, void*) -> u32 {
        called = true;
        sleepForever();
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
    sleepForever();
}

void whileReadingASilentPort()
{
    open();
    std::thread([] {
        u8 answer[8];
        u32 size = sizeof answer;
        imgSessionSerialReadBytes(session, answer, &size, 0xFFFFFFFF);
        sleepForever();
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

// A forked child has none of the library's threads, and any of the library's locks may be locked forever. So all calls
// must fail there at once.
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
            std::_Exit(0); // exit handlers of other libraries may block in such a child
        });
        REQUIRE(status == 0);
    }
    done = true;
    busy.join();
    REQUIRE(imgClose(board, 1) == 0); // the children haven't affected the board
}

// No board is open here, so the library has no threads of its own. A child can use the library, unless the other thread
// was inside it during the fork. In that case, the calls of the child fail.
void withChildrenBeforeABoardIsOpen()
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
    REQUIRE(imgClose(board, 1) == 0); // also ends the threads that the board needed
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
} cases[] = {
    {"while_acquiring", whileAcquiring},
    {"while_storing_settings", whileStoringSettings},
    {"while_storing_to_a_slow_disk", whileStoringToASlowDisk},
    {"while_a_plug_in_closes_its_cameras", whileAPlugInClosesItsCameras},
    {"while_threads_wait_for_images", whileThreadsWaitForImages},
    {"from_a_signal_handler_in_a_wait", fromASignalHandlerInAWait},
    {"after_waiting_for_a_signal", afterWaitingForASignal},
    {"after_cancelling_a_thread", afterCancellingAThread},
    {"without_a_free_descriptor", withoutAFreeDescriptor},
    {"from_a_callback", fromACallback},
    {"while_a_callback_runs", whileACallbackRuns},
    {"while_the_main_thread_waits", whileTheMainThreadWaits},
    {"while_reading_a_silent_port", whileReadingASilentPort},
    {"while_others_open_and_close", whileOthersOpenAndClose},
    {"with_children_of_a_busy_process", withChildrenOfABusyProcess},
    {"with_children_before_a_board_is_open", withChildrenBeforeABoardIsOpen},
    {"with_a_child_that_exits", withAChildThatExits},
    {"with_a_child_that_acquires", withAChildThatAcquires},
};

} // namespace

int main(int count, char** arguments)
{
    int failures = 0;
    for (const auto& each : cases) {
        if (count == 1) {
            const int status = runInChild([&] { execl("/proc/self/exe", arguments[0], each.name, nullptr); });
            if (status == 0) continue;
            std::fprintf(stderr, "%s: %s %d\n", each.name, WIFSIGNALED(status) ? "signal" : "status",
                         WIFSIGNALED(status) ? WTERMSIG(status) : WEXITSTATUS(status));
            ++failures;
        } else if (std::strcmp(arguments[1], each.name) == 0) {
            each.run();
        }
    }
    return failures;
}
