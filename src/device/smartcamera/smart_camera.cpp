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
    return unit.tryAttribute<double>(IMG_ATTR_LIGHTING_ABS_MAX_STROBED_CURRENT);
}

} // namespace

SmartCamera& smartCameraOf(GrabixAcqUnit& unit)
{
    return dynamic_cast<SmartCamera&>(unit);
}

bool hasLighting(const GrabixAcqUnit& unit, LightingCapability capability)
{
    return unit.board().tryAttribute<u32>(IMG_ATTR_LIGHTING_CAPABILITIES) & capability;
}

FrameTiming getFrameTimingMode(const GrabixAcqUnit& unit)
{
    if (unit.triggers()->hasAction(TriggerAction::buffer)) return FrameTiming::triggered;
    return unit.tryAttribute<Bool32>(IMG_ATTR_FIXED_FRAME_RATE_MODE) ? FrameTiming::fixedRate : FrameTiming::freeRun;
}

u32 getReadoutModeIndex(const GrabixAcqUnit& unit)
{
    return readoutModeOf(unit.tryAttribute<u32>(IMG_ATTR_SENSOR_PARTIAL_SCAN_INTERNAL),
                         unit.tryAttribute<u32>(IMG_ATTR_SENSOR_BINNING_INTERNAL));
}

u32 sorvikFramePeriodTicks(const GrabixAcqUnit& unit, Status& status)
{
    if (status.failed()) return 0;
    const double rate = unit.getAttributeDouble(IMG_ATTR_FRAME_RATE_INTERNAL, status);
    return rate > 0 ? toU32(std::ceil(ticksPerSecond / rate)) : 0;
}

// Only a commit brings the ramp-up to the camera, so one that was shortened since still takes its old time.
double getLightTime(GrabixAcqUnit& unit, Status& status)
{
    double rampUp = unit.getAttributeDouble(IMG_ATTR_LIGHTING_RAMPUP_DELAY, status);
    if (unit.executionState() >= ExecutionState::Committed)
        rampUp = std::max(rampUp, smartCameraOf(unit).lightInForce().rampUp);
    return rampUp + unit.getAttributeDouble(IMG_ATTR_SENSOR_EXPOSURE, status);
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
    LightingLimit limit;
    switch (unit.getAttributeU32(IMG_ATTR_LIGHTING_MODE, status)) {
    case continuousLight: limit = limitContinuousLight(camera.lightHead(), hardware); break;
    case strobedLight:
        limit = limitStrobedLight(camera.lightHead(), hardware, getLightTime(unit, status),
                                  read(IMG_ATTR_FRAME_RATE_INTERNAL));
        break;
    }
    camera.lightingCoercion = limit.reason;
    return limit.current;
}

// A light that is off has no limit; switching it on sends the code anew.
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
