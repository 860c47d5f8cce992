// What the unit of a smart camera has beyond that of a frame grabber: an image sensor and a controller for light. Its
// attributes reach both through here.
#pragma once

#include "device/smartcamera/light_head.h"
#include "device/smartcamera/sensor.h"
#include "grabix/tools.h"
#include "protocol/records.h"
#include "runtime/status.h"

class GrabixAcqUnit;

// Guarded by the board's lock, as the unit is.
class SmartCamera {
public:
    virtual const Sensor& sensor() const = 0;
    virtual void writeSensorSettings(const SorvikSensorSettings& settings, Status& status) = 0;

    virtual const LightHeadConfiguration& lightHead() const = 0;

    // These fail while the unit acquires, and bring it back to CameraInitialized when it is configured. The head
    // stays as it was when they fail.
    virtual void loadLightingLimits(const LightHeadConfiguration& limits, Status& status) = 0;
    virtual void loadLightingLimits(const GrabixLightHeadConfiguration& record, Status& status) = 0;
    virtual void loadLightHeadFile(const std::string& name, Status& status) = 0; // no name: no head

    // What the camera was told last, which the attributes may have left since. Valid from the commit on.
    struct Light {
        u32 readoutMode = 0;
        double rampUp = 0;
        double frameRate = 0; // at the commit
        u32 code = 0;
    };
    virtual Light lightInForce() const = 0;

    // Left by the last look for the highest current.
    LightingCoercion lightingCoercion = LightingCoercion::none;

protected:
    ~SmartCamera() = default;
};

// For a unit that has the attributes of a smart camera.
SmartCamera& smartCameraOf(GrabixAcqUnit& unit);

// The bits of IMG_ATTR_LIGHTING_CAPABILITIES. A frame grabber has none.
enum LightingCapability : u32 { lightingController = 1, strobeOutput5V = 2, strobeOutput24V = 4 };
bool hasLighting(const GrabixAcqUnit& unit, LightingCapability capability);

// Each value goes with a flag that says it is there.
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

// Only a commit brings these two to the camera. From then on they are what it has, whatever has been written since.
u32 getReadoutModeIndex(GrabixAcqUnit& unit);
double getRampUp(GrabixAcqUnit& unit, Status& status);

// These ask the unit's attributes, and the two above.
FrameTiming getFrameTimingMode(const GrabixAcqUnit& unit);
u32 sorvikFramePeriodTicks(const GrabixAcqUnit& unit, Status& status); // of a 50 MHz clock
double getLightTime(GrabixAcqUnit& unit, Status& status);              // ramp-up and exposure
double computeLightingMaxCurrent(GrabixAcqUnit& unit, Status& status);

// A current gets the nearest code, unless that would give the light more than it may have.
u32 getHighestLightingCode(GrabixAcqUnit& unit, Status& status);
u32 lightingCurrentToCode(GrabixAcqUnit& unit, double current, Status& status);
u32 getLightingCode(GrabixAcqUnit& unit, Status& status); // of the present current
