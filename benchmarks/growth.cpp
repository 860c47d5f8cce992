// Measures how times depend on the argument. The result for the smallest argument is there for comparison.
#include <benchmark/benchmark.h>
#include <sys/mman.h>
#include <unistd.h>

#include <thread>
#include <vector>

#include "benchmarks/camera.h"

namespace {

// Snaps into the application's own memory. The argument is the number of additional memory mappings in the process. The
// time should be the same for all of them.
void snapAmongMappings(benchmark::State& state)
{
    const std::size_t page = sysconf(_SC_PAGESIZE), pages = state.range(0) + 1;
    auto* const area =
        static_cast<std::byte*>(mmap(nullptr, pages * page, PROT_READ, MAP_PRIVATE | MAP_ANONYMOUS, -1, 0));
    for (std::size_t i = 1; i < pages; i += 2) Camera::check(mprotect(area + i * page, page, PROT_READ | PROT_WRITE));

    const Camera camera(fullSpeed);
    std::vector<std::byte> image(camera.get(IMG_ATTR_ROWBYTES) * camera.get(IMG_ATTR_ROI_HEIGHT));
    void* buffer = image.data();
    Camera::check(imgSnap(camera.session, &buffer));
    for (auto _ : state) Camera::check(imgSnap(camera.session, &buffer));
    munmap(area, pages * page);
}
BENCHMARK(snapAmongMappings)->Arg(0)->Arg(4000)->Arg(30'000)->Unit(benchmark::kMicrosecond)->UseRealTime();

// Sets up and aborts a ring of small buffers. The argument is their number. With many buffers, the time for each buffer
// should be less than ten times as long as with few. It is longer because only a limited amount of freed memory stays
// mapped for the next ring.
void setUpAndAbortRing(benchmark::State& state)
{
    const Camera camera(fullSpeed);
    Camera::check(imgSessionConfigureROI(camera.session, 0, 0, 4, 16));
    for (auto _ : state) {
        std::vector<void*> buffers(state.range(0));
        u32 last;
        Camera::check(imgRingSetup(camera.session, buffers.size(), buffers.data(), 0, 0));
        Camera::check(imgSessionAbort(camera.session, &last));
    }
    state.counters["a buffer"] =
        benchmark::Counter(state.range(0), benchmark::Counter::kIsIterationInvariantRate | benchmark::Counter::kInvert);
}
BENCHMARK(setUpAndAbortRing)->Arg(100)->Arg(30'000)->Unit(benchmark::kMicrosecond);

// Reads an attribute while other threads do the same. The argument is their number. With one other thread, reading
// should take less than 40 times as long as alone. It takes longer because the threads get the board's lock in turn.
void readAttributeBesideOthers(benchmark::State& state)
{
    const Camera camera(fullSpeed);
    std::vector<std::jthread> others;
    for (int i = 0; i < state.range(0); ++i)
        others.emplace_back([&](std::stop_token end) {
            while (!end.stop_requested()) camera.get(IMG_ATTR_FRAMEWAIT_MSEC);
        });
    for (auto _ : state) benchmark::DoNotOptimize(camera.get(IMG_ATTR_FRAMEWAIT_MSEC));
}
BENCHMARK(readAttributeBesideOthers)->Arg(0)->Arg(1)->UseRealTime();

} // namespace
