// Sets the limits of a smart camera's light.
#include "api/export_frame.h"
#include "device/smartcamera/smart_camera.h"
#include "grabix/tools.h"

EXPORT int32_t grabixuLoadLightingLimits(uint32_t id, const GrabixLightHeadConfiguration* configuration)
{
    if (!configuration) return GRABIX_ERROR_NULL_POINTER;
    const auto load = [&](GrabixAcqUnit& unit, Status& status) {
        if (!hasLighting(unit, lightingController)) return status.fail(GRABIX_ERROR_CANNOT_PERFORM);
        smartCameraOf(unit).loadLightingLimits(*configuration, status);
    };
    return withUnit(id, load, GRABIX_ERROR_CANNOT_PERFORM);
}
