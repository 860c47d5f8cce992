// What the unit of a smart camera has in addition to the units of frame grabbers: an image sensor and a lighting
// controller. The managers of its attributes use them through this class.
#pragma once

#include "device/smartcamera/light_head.h"
#include "device/smartcamera/sensor.h"
#include "grabix/tools.h"
#include "protocol/records.h"
#include "runtime/status.h"

class GrabixAcqUnit;

// Guarded by the board's lock.
class SmartCamera {
public:
    virtual const Sensor& sensor() const = 0;
    virtual void writeSensorSettings(const SorvikSensorSettings& settings, Status& status) = 0;

    virtual const LightHeadConfiguration& lightHead() const = 0;

    // These functions set the limits of the light head. If the unit is above the state CameraInitialized, it goes down
    // to this state, which drops its setup. While it is acquiring, the functions fail. After an error, the old limits
    // stay.
    virtual void loadLightingLimits(const LightHeadConfiguration& limits, Status& status) = 0;
    virtual void loadLightingLimits(const GrabixLightHeadConfiguration& record, Status& status) = 0;
    // An empty name removes the light head, but not limits that the user has set without one.
    virtual void loadLightHeadFile(const std::string& name, Status& status) = 0;

    // The settings that the last commit has sent to the camera. Only `code` also follows later changes. Valid from the
    // state Committed on.
    struct Light {
        u32 readoutMode = 0;
        double rampUp = 0; // milliseconds
        double frameRate = 0;
        u32 code = 0; // of the light's current
    };
    virtual Light activeLight() const = 0;

    // What has limited the latest result of computeLightingMaxCurrent(), which stores it here.
    LightingCoercion lightingCoercion = LightingCoercion::none;

protected:
    ~SmartCamera() = default;
};

// The unit must belong to a smart camera.
SmartCamera& smartCameraOf(GrabixAcqUnit& unit);

// The bits of IMG_ATTR_LIGHTING_CAPABILITIES. On frame grabbers, none is set.
enum LightingCapability : u32 { lightingController = 1, strobeOutput5V = 2, strobeOutput24V = 4 };
bool hasLighting(const GrabixAcqUnit& unit, LightingCapability capability);

// Each function also sets the flag of its value, so that the camera changes only the values that were set.
class SensorSettings : public SorvikSensorSettings {
public:
    void setGain(u32 value) { set(gain, hasGain, value); }
    void setBrightness(u32 value) { set(brightness, hasBrightness, value); }
    void setExposure(u32 steps, u32 milliseconds)
    {
        set(exposureSteps, hasExposure, steps);
        lightMilliseconds = milliseconds;
    }
    void setLightingMode(u32 mode) { set(lightingMode, hasLightingMode, mode); }
    void setLightingCurrent(u32 code) { set(lightingCode, hasLightingCode, code); }
    void setExternalStrobe5V(u32 mode) { set(externalStrobe5V, hasExternalStrobe5V, mode); }
    void setExternalStrobe24V(u32 mode) { set(externalStrobe24V, hasExternalStrobe24V, mode); }
    void setFramePeriod(u32 ticks) { set(framePeriod, hasFramePeriod, ticks); }

private:
    void set(u32& word, Flag flag, u32 value)
    {
        flags |= flag;
        word = value;
    }
};

enum class FrameTiming : u32 { freeRun = 0, fixedRate = 1, triggered = 2 };

// The camera gets these two settings only with a commit. From the state Committed on, the functions return the settings
// of the camera, even if the attributes have changed since.
u32 getReadoutModeIndex(GrabixAcqUnit& unit);
double getRampUp(GrabixAcqUnit& unit, Status& status);

FrameTiming getFrameTimingMode(const GrabixAcqUnit& unit);
u32 sorvikFramePeriodTicks(const GrabixAcqUnit& unit, Status& status); // ticks of 20 ns
double getLightTime(GrabixAcqUnit& unit, Status& status);              // ramp-up and exposure, in milliseconds
double computeLightingMaxCurrent(GrabixAcqUnit& unit, Status& status);

// These functions return the code that the lighting controller gets for a current (see light_head.h). While the light
// is on, no code exceeds the limit that computeLightingMaxCurrent() returns.
u32 getHighestLightingCode(GrabixAcqUnit& unit, Status& status);
u32 lightingCurrentToCode(GrabixAcqUnit& unit, double current, Status& status);
u32 getLightingCode(GrabixAcqUnit& unit, Status& status); // for IMG_ATTR_LIGHTING_CURRENT
