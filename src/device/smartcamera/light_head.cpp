#include "device/smartcamera/light_head.h"

#include <algorithm>
#include <cmath>

#include "attributes/value_types.h"

namespace {

constexpr u32 highestCode = 95;
constexpr double codesForHighestCurrent = 95.41818181818182;

u32 toCode(double current, double highest, double rounding)
{
    if (!(current > 0) || !(highest > 0)) return 0;
    return std::min(highestCode, toU32(current / highest * codesForHighestCurrent + rounding));
}

LightingLimit lower(const LightingLimit& head, double hardware)
{
    return head.current <= hardware ? head : LightingLimit{hardware, LightingCoercion::hardware};
}

// Up to the duty cycle dutyCycleAtStrobed, the limit is that for strobes. Above it, the limit falls linearly, and
// reaches the one for continuous light at 100 %.
double limitOfHardware(const LightingHardwareLimits& hardware, double dutyCycle)
{
    const double flat = hardware.dutyCycleAtStrobed;
    if (flat > dutyCycle || flat >= 100) return hardware.strobed;
    const double slope = (hardware.continuous - hardware.strobed) / (100 - flat);
    return hardware.strobed - slope * flat + slope * dutyCycle;
}

LightingLimit limitOfHead(const LightHeadConfiguration& head, double duration, double dutyCycle)
{
    if (dutyCycle > head.maxDutyCycleStrobed + lightRounding)
        return {head.maxCurrentContinuous, LightingCoercion::dutyCycle};
    // Find the first point that is long enough. The points needn't be sorted, so don't use a binary search.
    const auto next =
        std::ranges::find_if(head.curve, [&](const auto& point) { return point.duration + lightRounding >= duration; });
    if (next == head.curve.end()) return {head.maxCurrentContinuous, LightingCoercion::strobeDuration};
    if (next == head.curve.begin()) return {next->current, LightingCoercion::lightHead};
    const auto& before = next[-1];
    const double share = (duration - before.duration) / (next->duration - before.duration);
    return {std::lerp(before.current, next->current, share), LightingCoercion::lightHead};
}

} // namespace

bool LightHeadConfiguration::isFinite() const
{
    return std::isfinite(maxCurrentContinuous) && std::isfinite(maxDutyCycleStrobed) &&
           std::ranges::all_of(curve, [](Point p) { return std::isfinite(p.duration) && std::isfinite(p.current); });
}

void LightHeadConfiguration::check(double leastCurrent, Status& status) const
{
    if (leastCurrent > maxCurrentContinuous) status.fail(GRABIX_ERROR_BAD_CONTINUOUS_CURRENT_LIMIT);
    if (maxDutyCycleStrobed < 0 || maxDutyCycleStrobed > 100) status.fail(GRABIX_ERROR_BAD_STROBE_DUTY_CYCLE);
    for (const Point& point : curve) {
        if (point.duration < 0) status.fail(GRABIX_ERROR_BAD_STROBE_DURATION);
        if (leastCurrent > point.current) status.fail(GRABIX_ERROR_BAD_STROBE_CURRENT_LIMIT);
    }
}

double dutyCycleOf(double duration, double frameRate)
{
    const double share = duration / (1000 / frameRate);
    return share > 0 ? std::min(share, 1.0) * 100 : 0;
}

LightingLimit limitContinuousLight(const LightHeadConfiguration& head, const LightingHardwareLimits& hardware)
{
    return lower({head.maxCurrentContinuous, LightingCoercion::lightHead}, hardware.continuous);
}

LightingLimit limitStrobedLight(const LightHeadConfiguration& head, const LightingHardwareLimits& hardware,
                                double duration, double frameRate)
{
    const double dutyCycle = dutyCycleOf(duration, frameRate);
    return lower(limitOfHead(head, duration, dutyCycle), limitOfHardware(hardware, dutyCycle));
}

u32 lightingCurrentToCode(double current, double highest)
{
    return toCode(current, highest, 0.5);
}

u32 highestCodeWithin(double limit, double highest)
{
    return toCode(limit, highest, 0);
}
