// A snap on the second generation also wires the timing chip and hands over the lookup tables.
#include <benchmark/benchmark.h>

#include <chrono>

#include "benchmarks/camera.h"

namespace {

// In turn, so that both meet the same load.
void snapOnMivraAgainstRusel(benchmark::State& state)
{
    using Clock = std::chrono::steady_clock;
    constexpr u32 ruselIndex = 0, mivraIndex = 14, side = 512;
    Camera rusel(fullSpeed, ruselIndex), mivra(fullSpeed, mivraIndex);
    simulator::setCamera({.framesPerSecond = fullSpeed}, ruselIndex); // the second camera has reset the first
    const auto timeSnap = [](const Camera& camera) {
        void* image = nullptr;
        const auto start = Clock::now();
        Camera::check(imgSnap(camera.session, &image));
        return std::chrono::duration<double, std::micro>(Clock::now() - start).count();
    };
    for (Camera* camera : {&rusel, &mivra}) {
        camera->setImageSize(side, side);
        timeSnap(*camera); // draws the picture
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
