#include "simulator/pulse_generators.h"

#include <algorithm>
#include <utility>

#include "platform/threads.h"

namespace simulator {

using Seconds = std::chrono::duration<double>;

u64 PulseGenerators::Generator::lengthOf(Phase which) const
{
    return std::max<u64>(which == Phase::active ? width : delay, 1);
}

u64 PulseGenerators::Generator::advance(Clock::time_point now)
{
    if (!runs()) return 0;
    const u64 ticks = static_cast<u64>(Seconds(now - origin).count() * hertz);
    u64 transitions = 0;
    if (mode == Mode::train) {
        const u64 period = lengthOf(Phase::delaying) + lengthOf(Phase::active);
        const u64 periods = (ticks - phaseBegan) / period;
        phaseBegan += periods * period;
        transitions = 2 * periods;
    }
    const Phase afterPulse = mode == Mode::train ? Phase::delaying : mode == Mode::once ? Phase::spent : Phase::waiting;
    for (; runs() && ticks - phaseBegan >= lengthOf(phase); ++transitions) {
        phaseBegan += lengthOf(phase);
        phase = phase == Phase::delaying ? Phase::active : afterPulse;
    }
    return transitions;
}

PulseGenerators::Clock::time_point PulseGenerators::Generator::nextEdge() const
{
    if (!runs()) return Clock::time_point::max();
    return origin + std::chrono::ceil<Clock::duration>(Seconds(double(phaseBegan + lengthOf(phase)) / hertz));
}

PulseGenerators::PulseGenerators(Interrupts& interrupts, TriggerLines& lines) : interrupts_(interrupts), lines_(lines)
{
    lines_.listen([this] { catchUp(); });
}

void PulseGenerators::start(u32 number, const Settings& settings)
{
    if (!thread_.joinable()) {
        closing_ = false;
        thread_ = startBackgroundThread([this] { run(); });
        running_ = true;
    }
    stop(number);
    Generator& generator = started_[number] = {settings};
    generator.gateEdges = countGateEdges(generator);
    if (!generator.gate) begin(generator, Generator::Phase::delaying);
}

void PulseGenerators::setTiming(u32 number, u64 delay, u64 width)
{
    const auto found = started_.find(number);
    if (found == started_.end()) return;
    Generator& generator = found->second;
    generator.delay = delay;
    generator.width = width;
    if (generator.runs()) begin(generator, generator.phase);
    lines_.set(pulseSignal, number, generator.phase == Generator::Phase::active && width != 0);
}

void PulseGenerators::stop(u32 number)
{
    if (started_.erase(number) > 0) lines_.set(pulseSignal, number, false);
}

void PulseGenerators::close()
{
    while (!started_.empty()) stop(started_.begin()->first);
    closing_ = true;
    changed_.notify_all();
    changed_.wait(interrupts_.lock, [this] { return !running_; });
    if (thread_.joinable()) thread_.join();
}

// Gates are handled after the pulses, because an edge starts a generator only if its previous pulse has ended.
void PulseGenerators::catchUp()
{
    if (started_.empty() || isCatchingUp_) return;
    isCatchingUp_ = true;
    const Clock::time_point now = Clock::now();
    for (auto& [number, generator] : started_)
        if (const u64 transitions = generator.advance(now); transitions > 0 && generator.width != 0)
            lines_.set(pulseSignal, number, generator.phase == Generator::Phase::active, transitions);
    for (auto& [number, generator] : started_) {
        const u64 edges = countGateEdges(generator);
        if (std::exchange(generator.gateEdges, edges) != edges && generator.phase == Generator::Phase::waiting)
            begin(generator, Generator::Phase::delaying);
    }
    isCatchingUp_ = false;
}

u64 PulseGenerators::countGateEdges(const Generator& generator) const
{
    const std::optional<Source>& gate = generator.gate;
    return gate ? lines_.countEdges(gate->kind, gate->number, !gate->inverted) : 0;
}

void PulseGenerators::begin(Generator& generator, Generator::Phase phase)
{
    generator.phase = phase;
    generator.origin = Clock::now();
    generator.phaseBegan = 0;
    changed_.notify_all();
}

void PulseGenerators::run()
{
    constexpr std::chrono::milliseconds shortestSleep(1);
    const std::lock_guard lock(interrupts_.lock);
    while (!closing_) {
        catchUp();
        Clock::time_point next = Clock::time_point::max();
        for (const auto& [number, generator] : started_) next = std::min(next, generator.nextEdge());
        changed_.wait_until(interrupts_.lock, std::max(next, Clock::now() + shortestSleep));
    }
    running_ = false;
    changed_.notify_all();
}

} // namespace simulator
