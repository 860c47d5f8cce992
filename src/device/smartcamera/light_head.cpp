#include "device/smartcamera/light_head.h"

#include <algorithm>

#include "attributes/value_types.h"

namespace {

constexpr u32 highestCode = 95;
constexpr double codesForHighestCurrent = 95.41818181818182;

LightingLimit lower(const LightingLimit& head, double hardware)
{
    // A head's limit that isn't a number must not lift the hardware's.
    return head.current <= hardware ? head : LightingLimit{hardware, LightingCoercion::hardware};
}

// Falls in a straight line from the strobed limit to the continuous one at 100 percent.
double limitOfHardware(const LightingHardwareLimits& hardware, double dutyCycle)
{
    const double flat = hardware.dutyCycleAtStrobed;
    if (flat > dutyCycle || flat >= 100) return hardware.strobed;
    const double slope = (hardware.continuous - hardware.strobed) / (100 - flat);
    return hardware.strobed - slope * flat + slope * dutyCycle;
}

LightingLimit limitOfHead(const LightHeadConfiguration& head, double duration, double dutyCycle)
{
    if (dutyCycle > head.maxDutyCycleStrobed) return {head.maxCurrentContinuous, LightingCoercion::dutyCycle};
    const auto next = std::lower_bound(
        head.curve.begin(), head.curve.end(), duration,
        [](const LightHeadConfiguration::Point& point, double value) { return point.duration < value; });
    if (next == head.curve.end()) return {head.maxCurrentContinuous, LightingCoercion::strobeDuration};
    if (next == head.curve.begin()) return {next->current, LightingCoercion::lightHead};
    const auto& before = next[-1];
    const double slope = (next->current - before.current) / (next->duration - before.duration);
    return {before.current - before.duration * slope + slope * duration, LightingCoercion::lightHead};
}

} // namespace

LightingLimit limitContinuousLight(const LightHeadConfiguration& head, const LightingHardwareLimits& hardware)
{
    return lower({head.maxCurrentContinuous, LightingCoercion::lightHead}, hardware.continuous);
}

LightingLimit limitStrobedLight(const LightHeadConfiguration& head, const LightingHardwareLimits& hardware,
                                double duration, double frameRate)
{
    const double share = duration / (1000 / frameRate);
    const double dutyCycle = share > 0 ? std::min(share, 1.0) * 100 : 0;
    return lower(limitOfHead(head, duration, dutyCycle), limitOfHardware(hardware, dutyCycle));
}

u32 lightingCurrentToCode(double current, double highest)
{
    if (!(current > 0) || !(highest > 0)) return 0;
    return std::min(highestCode, toU32(current / highest * codesForHighestCurrent + 0.5));
}
