#include "device/smartcamera/smart_camera.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "device/signals/acquisition_triggers.h"
#include "device/unit/acq_unit.h"
#include "grabix/attributes.h"

namespace {

constexpr double ticksPerSecond = 50'000'000;

double fullScale(const GrabixAcqUnit& unit)
{
    return unit.attributeOrZero<double>(IMG_ATTR_LIGHTING_ABS_MAX_STROBED_CURRENT);
}

bool isCommitted(const GrabixAcqUnit& unit)
{
    return unit.executionState() >= ExecutionState::Committed;
}

} // namespace

SmartCamera& smartCameraOf(GrabixAcqUnit& unit)
{
    return dynamic_cast<SmartCamera&>(unit);
}

bool hasLighting(const GrabixAcqUnit& unit, LightingCapability capability)
{
    return unit.board().attributeOrZero<u32>(IMG_ATTR_LIGHTING_CAPABILITIES) & capability;
}

FrameTiming getFrameTimingMode(const GrabixAcqUnit& unit)
{
    if (unit.triggers()->hasAction(TriggerAction::buffer)) return FrameTiming::triggered;
    return unit.attributeOrZero<Bool32>(IMG_ATTR_FIXED_FRAME_RATE_MODE) ? FrameTiming::fixedRate : FrameTiming::freeRun;
}

u32 getReadoutModeIndex(GrabixAcqUnit& unit)
{
    if (isCommitted(unit)) return smartCameraOf(unit).activeLight().readoutMode;
    return readoutModeOf(unit.attributeOrZero<u32>(IMG_ATTR_SENSOR_PARTIAL_SCAN_INTERNAL),
                         unit.attributeOrZero<u32>(IMG_ATTR_SENSOR_BINNING_INTERNAL));
}

double getRampUp(GrabixAcqUnit& unit, Status& status)
{
    if (isCommitted(unit)) return smartCameraOf(unit).activeLight().rampUp;
    return unit.getAttributeDouble(IMG_ATTR_LIGHTING_RAMPUP_DELAY, status);
}

u32 sorvikFramePeriodTicks(const GrabixAcqUnit& unit, Status& status)
{
    if (status.failed()) return 0;
    const double rate = unit.getAttributeDouble(IMG_ATTR_FRAME_RATE_INTERNAL, status);
    return rate > 0 ? toU32(std::ceil(ticksPerSecond / rate)) : 0;
}

double getLightTime(GrabixAcqUnit& unit, Status& status)
{
    return getRampUp(unit, status) + unit.getAttributeDouble(IMG_ATTR_SENSOR_EXPOSURE, status);
}

double computeLightingMaxCurrent(GrabixAcqUnit& unit, Status& status)
{
    if (status.failed()) return 0;
    const auto read = [&](u32 id) { return unit.getAttributeDouble(id, status); };
    const LightingHardwareLimits hardware = {
        .continuous = read(IMG_ATTR_LIGHTING_ABS_MAX_CONTINUOUS_CURRENT),
        .strobed = read(IMG_ATTR_LIGHTING_ABS_MAX_STROBED_CURRENT),
        .dutyCycleAtStrobed = read(IMG_ATTR_LIGHTING_ABS_MAX_STROBE_DUTY_CYCLE_AT_MAX_CURRENT),
    };
    SmartCamera& camera = smartCameraOf(unit);
    const auto limitAt = [&](double frameRate) {
        return limitStrobedLight(camera.lightHead(), hardware, getLightTime(unit, status), frameRate);
    };
    LightingLimit limit;
    switch (unit.getAttributeU32(IMG_ATTR_LIGHTING_MODE, status)) {
    case continuousLight: limit = limitContinuousLight(camera.lightHead(), hardware); break;
    case strobedLight:
        limit = limitAt(read(IMG_ATTR_FRAME_RATE_INTERNAL));
        // A triggered camera doesn't get later changes of the frame rate, so the current must also be safe at the rate
        // from the commit.
        if (isCommitted(unit) && getFrameTimingMode(unit) == FrameTiming::triggered)
            limit = std::ranges::min(limit, limitAt(camera.activeLight().frameRate), {}, &LightingLimit::current);
        break;
    }
    camera.lightingCoercion = limit.reason;
    return limit.current;
}

// While the light is off, any code is allowed, because switching the light on sends a new code.
u32 getHighestLightingCode(GrabixAcqUnit& unit, Status& status)
{
    if (unit.getAttributeU32(IMG_ATTR_LIGHTING_MODE, status) == lightOff) return std::numeric_limits<u32>::max();
    return highestCodeWithin(computeLightingMaxCurrent(unit, status), fullScale(unit));
}

u32 lightingCurrentToCode(GrabixAcqUnit& unit, double current, Status& status)
{
    return std::min(lightingCurrentToCode(current, fullScale(unit)), getHighestLightingCode(unit, status));
}

u32 getLightingCode(GrabixAcqUnit& unit, Status& status)
{
    return lightingCurrentToCode(unit, unit.getAttributeDouble(IMG_ATTR_LIGHTING_CURRENT, status), status);
}
