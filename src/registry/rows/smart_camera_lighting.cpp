// The light of the smart camera. Currents have a scale on which 100 is the highest current of the lighting controller.
// Times are in milliseconds, and duty cycles in percent.
#include "registry/managers/lighting_managers.h"
#include "registry/rows/unit_rows.h"

AttributeRows smartCameraLightingRows()
{
    return {
        attribute(ID(IMG_ATTR_LIGHTING_MODE), "Smart Camera Lighting Mode", 1, always, always,
                  {on(Sorvik, SorvikLightingMode(lightOff))}),
        attribute(ID(IMG_ATTR_LIGHTING_EXT_STROBE_5V_TTL), "Smart Camera Lighting External Strobe 5V Enable", 1, always,
                  always, {on(Sorvik, SorvikExternalStrobe(StrobeOutput::ttl5V, 0))}),
        attribute(ID(IMG_ATTR_LIGHTING_EXT_STROBE_24V), "Smart Camera Lighting External Strobe 24V Enable", 1, always,
                  always, {on(Sorvik, SorvikExternalStrobe(StrobeOutput::iso24V, 0))}),
        attribute(ID(IMG_ATTR_LIGHTING_RAMPUP_DELAY), "Smart Camera Lighting Rampup Delay", 2, always, untilArmed,
                  {on(Sorvik, SorvikLightingRampupDelay(0.0))}),

        attribute(ID(IMG_ATTR_LIGHTING_CURRENT), "Smart Camera Lighting Current", 1, always, always,
                  {on(Sorvik, SorvikLightingCurrent(0.0))}),
        attribute(ID(IMG_ATTR_LIGHTING_DESIRED_CURRENT), "Smart Camera Desired Lighting Current", 2, always, always,
                  {on(Sorvik, SorvikLightingDesiredCurrent(50.0))}),
        attribute(ID(IMG_ATTR_LIGHTING_MAX_CURRENT), "Smart Camera Maximum Lighting Current", 1, always, never,
                  {on(Sorvik, SorvikLightingMaxCurrent())}),
        attribute(ID(IMG_ATTR_LIGHTING_CURRENT_COERCION), "Smart Camera Lighting Current Coercion", 2, always, never,
                  {on(Sorvik, SorvikLightingCurrentCoercion())}),

        // ---- Limits of the lighting controller. The minimum must be 0, because IMG_ATTR_LIGHTING_CURRENT begins at 0.
        attribute(ID(IMG_ATTR_LIGHTING_MIN_CURRENT), "Smart Camera Minimum Lighting Current", 2, always, never,
                  {on(Sorvik, Simple(0.0))}),
        attribute(ID(IMG_ATTR_LIGHTING_ABS_MAX_CONTINUOUS_CURRENT),
                  "Smart Camera Absolute Maximum Continuous Lighting Current", 2, always, never,
                  {on(Sorvik, Simple(40.0))}),
        attribute(ID(IMG_ATTR_LIGHTING_ABS_MAX_STROBED_CURRENT),
                  "Smart Camera Absolute Maximum Strobed Lighting Current", 2, always, never,
                  {on(Sorvik, Simple(100.0))}),
        attribute(ID(IMG_ATTR_LIGHTING_ABS_MAX_STROBE_DUTY_CYCLE_AT_MAX_CURRENT),
                  "Smart Camera Absolute Maximum Strobed Lighting Duty Cycle At Maximum Current", 2, always, never,
                  {on(Sorvik, Simple(20.0))}),

        // ---- Limits of the light head.
        attribute(ID(IMG_ATTR_LIGHTING_HEAD), "Smart Camera Lighting Head", 2, always, untilArmed,
                  {on(Sorvik, SorvikLightingHead())}),
        attribute(ID(IMG_ATTR_LIGHTING_CURRENT_LIMIT_CONTINUOUS), "Smart Camera Continuous Lighting Current Limit", 2,
                  always, untilArmed, {on(Sorvik, SorvikUserLightingLimit(HeadLimit::continuousCurrent))}),
        attribute(ID(IMG_ATTR_LIGHTING_CURRENT_LIMIT_STROBED), "Smart Camera Strobed Lighting Current Limit", 2, always,
                  untilArmed, {on(Sorvik, SorvikUserLightingLimit(HeadLimit::strobedCurrent))}),
        attribute(ID(IMG_ATTR_LIGHTING_MAX_STROBE_DUTY_CYCLE), "Smart Camera Maximum Strobed Lighting Duty Cycle", 2,
                  always, untilArmed, {on(Sorvik, SorvikUserLightingLimit(HeadLimit::strobeDutyCycle))}),
        attribute(ID(IMG_ATTR_LIGHTING_MAX_STROBE_DURATION), "Smart Camera Maximum Strobed Lighting Duration", 2,
                  always, untilArmed, {on(Sorvik, SorvikUserLightingLimit(HeadLimit::strobeDuration))}),
    };
}
