// What a name costs: at the start of a program, and at every open.
#include <benchmark/benchmark.h>

#include "grabix/configuration.h"
#include "grabix/grabix.h"
#include "simulator/control.h"

namespace {

void openInterface(benchmark::State& state, const char* name)
{
    simulator::reset();
    grabixuDeployInterfaceFiles();
    for (auto _ : state) {
        u32 id = 0;
        if (imgInterfaceOpen(name, &id) != 0 || imgClose(id, 1) != 0) std::abort();
    }
}
BENCHMARK_CAPTURE(openInterface, byIndex, "boardIndex:0")->Unit(benchmark::kMicrosecond)->UseRealTime();
BENCHMARK_CAPTURE(openInterface, byName, "img0")->Unit(benchmark::kMicrosecond)->UseRealTime();

void deployWhenAllIsInOrder(benchmark::State& state)
{
    simulator::reset();
    grabixuDeployInterfaceFiles();
    for (auto _ : state) {
        state.PauseTiming();
        simulator::reset();
        state.ResumeTiming();
        grabixuDeployInterfaceFiles();
    }
}
BENCHMARK(deployWhenAllIsInOrder)->Unit(benchmark::kMicrosecond)->UseRealTime();

} // namespace
