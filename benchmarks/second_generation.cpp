// Compares a snap on a second-generation board with one on a third-generation board. The second generation also
// programs its timing chip, and sends lookup tables to the driver.
#include <benchmark/benchmark.h>

#include <chrono>

#include "benchmarks/camera.h"

namespace {

// Measures both boards in turn, so that other programs slow both down equally.
void snapOnMivraAgainstRusel(benchmark::State& state)
{
    using Clock = std::chrono::steady_clock;
    constexpr u32 ruselIndex = 0, mivraIndex = 14, side = 512;
    Camera rusel(fullSpeed, ruselIndex), mivra(fullSpeed, mivraIndex);
    // The constructor of `mivra` has reset the camera of `rusel`.
    simulator::setCamera({.framesPerSecond = fullSpeed}, ruselIndex);
    const auto timeSnap = [](const Camera& camera) {
        void* image = nullptr;
        const auto start = Clock::now();
        Camera::check(imgSnap(camera.session, &image));
        return std::chrono::duration<double, std::micro>(Clock::now() - start).count();
    };
    for (Camera* camera : {&rusel, &mivra}) {
        camera->setImageSize(side, side);
        timeSnap(*camera); // not measured, because the first snap also draws the test chart
    }
    double onRusel = 0, onMivra = 0;
    for (auto _ : state) {
        onRusel += timeSnap(rusel);
        onMivra += timeSnap(mivra);
    }
    state.counters["Rusel_us"] = {onRusel, benchmark::Counter::kAvgIterations};
    state.counters["Mivra_us"] = {onMivra, benchmark::Counter::kAvgIterations};
    state.counters["ratio"] = onMivra / onRusel;
}
BENCHMARK(snapOnMivraAgainstRusel)->Unit(benchmark::kMicrosecond)->UseRealTime();

} // namespace
