#include "registry/managers/live_manager.h"

#include "attributes/attribute.h"
#include "grabix/attributes.h"

void sendSensorSettings(GrabixAcqUnit& unit, const SensorSettings& settings, Status& status)
{
    if (status.ok()) smartCameraOf(unit).writeSensorSettings(settings, status);
}

void checkStoredValue(const GrabixAcqUnit& unit, u32 id, Status& status)
{
    if (Attribute* attribute = unit.getAttribute(id)) attribute->prepareForAcquisition(status);
}

void adjustFrameRate(const GrabixAcqUnit& unit, u32 ticksBefore, SensorSettings& settings, Status& status)
{
    switch (getFrameTimingMode(unit)) {
    case FrameTiming::freeRun:
        if (const u32 ticks = sorvikFramePeriodTicks(unit, status); ticks != ticksBefore)
            settings.setFramePeriod(ticks);
        break;
    case FrameTiming::fixedRate: checkStoredValue(unit, IMG_ATTR_FRAME_RATE_INTERNAL, status); break;
    case FrameTiming::triggered: break;
    }
}

void adjustLightingCurrent(GrabixAcqUnit& unit, u32 codeBefore, SensorSettings& settings, Status& status)
{
    checkStoredValue(unit, IMG_ATTR_LIGHTING_CURRENT, status);
    const u32 code = getLightingCode(unit, status);
    if (code != codeBefore || smartCameraOf(unit).activeLight().code > getHighestLightingCode(unit, status))
        settings.setLightingCurrent(code);
}
