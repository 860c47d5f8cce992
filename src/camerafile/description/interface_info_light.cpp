// A file has six decimals. A smart camera is often run just at a limit, where the nearest such number may be beyond it.
#include <algorithm>
#include <cmath>

#include "camerafile/description/interface_info.h"
#include "device/smartcamera/light_head.h"
#include "grabix/attributes.h"

namespace camerafile {

namespace {

double roundDown(double number)
{
    constexpr double millionths = 1e6, largestWithDecimals = 1e9;
    if (!(std::abs(number) < largestWithDecimals)) return number;
    const double nearest = std::round(number * millionths);
    return (nearest / millionths > number ? nearest - 1 : nearest) / millionths;
}

double roundUp(double number)
{
    return -roundDown(-number);
}

// A limit of the strobes decides which current they may have, so they must stay on their side of it. Once loaded they
// come to something between `least` and `present`.
double roundStrobeLimit(double limit, double present, double least)
{
    if (present <= limit) return std::max(roundDown(limit), roundUp(present));
    return roundDown(std::min(limit, std::nextafter(least, 0.0)));
}

} // namespace

// Towards less light: less current, and strobes that come less often.
void InterfaceInfo::roundLightForFile()
{
    Status ignored;
    const auto read = [&](u32 id) { return getValue<double>(id, ignored); };
    const double duration = read(IMG_ATTR_LIGHTING_RAMPUP_DELAY) + read(IMG_ATTR_SENSOR_EXPOSURE);
    const double rate = read(IMG_ATTR_FRAME_RATE_INTERNAL);
    setValueDouble(IMG_ATTR_LIGHTING_MAX_STROBE_DURATION,
                   roundStrobeLimit(read(IMG_ATTR_LIGHTING_MAX_STROBE_DURATION), duration, duration));
    setValueDouble(IMG_ATTR_LIGHTING_MAX_STROBE_DUTY_CYCLE,
                   roundStrobeLimit(read(IMG_ATTR_LIGHTING_MAX_STROBE_DUTY_CYCLE), dutyCycleOf(duration, rate),
                                    dutyCycleOf(duration, roundDown(rate))));
    for (const u32 id : {IMG_ATTR_FRAME_RATE_INTERNAL, IMG_ATTR_LIGHTING_CURRENT, IMG_ATTR_LIGHTING_DESIRED_CURRENT,
                         IMG_ATTR_LIGHTING_CURRENT_LIMIT_CONTINUOUS, IMG_ATTR_LIGHTING_CURRENT_LIMIT_STROBED})
        setValueDouble(id, roundDown(read(id)));
    for (TriggerEntry& trigger : triggers_)
        if (trigger.delayKind == delayInMilliseconds) trigger.delay = roundUp(trigger.delay);
}

} // namespace camerafile
