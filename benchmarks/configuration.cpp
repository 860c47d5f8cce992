// Measures how long it takes to open an interface by its name, and to check the interface files at the start of a
// program.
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

void checkInterfaceFiles(benchmark::State& state)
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
BENCHMARK(checkInterfaceFiles)->Unit(benchmark::kMicrosecond)->UseRealTime();

} // namespace
