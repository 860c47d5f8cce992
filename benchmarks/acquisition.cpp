// Measures how long it takes to read an attribute, to acquire an image and to copy one, and whether a program can keep
// up with a fast camera.
#include <benchmark/benchmark.h>

#include <chrono>
#include <cstring>
#include <vector>

#include "benchmarks/camera.h"

namespace {

void readAttribute(benchmark::State& state)
{
    const Camera camera(fullSpeed);
    for (auto _ : state) benchmark::DoNotOptimize(camera.get(IMG_ATTR_FRAMEWAIT_MSEC));
}
BENCHMARK(readAttribute);

// The simulated camera sends its image at once. The first snap isn't measured, because it also draws the picture.
void snap(benchmark::State& state)
{
    const Camera camera(fullSpeed);
    void* image = nullptr;
    Camera::check(imgSnap(camera.session, &image));
    for (auto _ : state) Camera::check(imgSnap(camera.session, &image));
}
BENCHMARK(snap)->Unit(benchmark::kMicrosecond)->UseRealTime();

// Copies the latest image, which has 1280 x 1024 pixels. After each copy, memcpy copies the same number of bytes for
// comparison.
void grabAgainstMemcpy(benchmark::State& state)
{
    using Clock = std::chrono::steady_clock;
    Camera camera(50);
    camera.setImageSize(1280, 1024);
    Camera::check(imgGrabSetup(camera.session, 1));
    Camera::check(imgSessionWaitBuffer(camera.session, 0, 5000));
    std::vector<std::byte> image(camera.get(IMG_ATTR_ROWBYTES) * camera.get(IMG_ATTR_ROI_HEIGHT)), source(image.size());
    void* buffer = image.data();
    Clock::duration grabbing{}, copying{};
    for (auto _ : state) {
        const auto start = Clock::now();
        Camera::check(imgGrab(camera.session, &buffer, 0));
        const auto grabbed = Clock::now();
        std::memcpy(image.data(), source.data(), image.size());
        benchmark::ClobberMemory();
        copying += Clock::now() - grabbed;
        grabbing += grabbed - start;
        state.SetIterationTime(std::chrono::duration<double>(grabbed - start).count());
    }
    state.counters["of memcpy's speed"] = std::chrono::duration<double>(copying) / grabbing;
    state.SetBytesProcessed(state.iterations() * image.size());
}
BENCHMARK(grabAgainstMemcpy)->Unit(benchmark::kMicrosecond)->UseManualTime();

// Examines every frame of 640 x 480 pixels. The argument is the number of frames per second.
void ring(benchmark::State& state)
{
    const Camera camera(static_cast<double>(state.range(0)));
    Camera::check(imgSessionConfigureROI(camera.session, 0, 0, 480, 640));
    std::vector<void*> buffers(64);
    Camera::check(imgRingSetup(camera.session, buffers.size(), buffers.data(), 0, 1));
    u32 next = 0, missed = 0;
    for (auto _ : state) {
        u32 number;
        void* image;
        Camera::check(imgSessionExamineBuffer2(camera.session, next, &number, &image));
        benchmark::DoNotOptimize(*static_cast<volatile u8*>(image));
        Camera::check(imgSessionReleaseBuffer(camera.session));
        missed += number - next;
        next = number + 1;
    }
    state.counters["frames/s"] = benchmark::Counter(state.iterations(), benchmark::Counter::kIsRate);
    state.counters["lost"] = missed + camera.get(IMG_ATTR_LOST_FRAMES);
}
BENCHMARK(ring)->Arg(1000)->Arg(5000)->Unit(benchmark::kMicrosecond)->UseRealTime();

} // namespace
