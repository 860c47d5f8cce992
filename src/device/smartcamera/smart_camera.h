// What the unit of a smart camera has beyond that of a frame grabber: an image sensor and a controller for light. Its
// attributes reach both through here.
#pragma once

#include "device/smartcamera/light_head.h"
#include "device/smartcamera/sensor.h"
#include "protocol/records.h"
#include "runtime/status.h"

class GrabixAcqUnit;

// Guarded by the board's lock, as the unit is.
class SmartCamera {
public:
    virtual const Sensor& sensor() const = 0;
    virtual void writeSensorSettings(const SorvikSensorSettings& settings, Status& status) = 0;

    virtual const LightHeadConfiguration& lightHead() const = 0;

    // These fail while the unit acquires, and bring it back to CameraInitialized when it is configured.
    virtual void loadLightingLimits(const LightHeadConfiguration& limits, Status& status) = 0;
    virtual void loadLightHeadFile(const std::string& name, Status& status) = 0; // no name: no head

    // Left by the last look for the highest current.
    LightingCoercion lightingCoercion = LightingCoercion::none;

protected:
    ~SmartCamera() = default;
};

// On a unit that is no smart camera it has the smallest sensor, and what would reach hardware is
// GRABIX_ERROR_NOT_SUPPORTED.
SmartCamera& smartCameraOf(GrabixAcqUnit& unit);

// Each value goes with a flag that says it is there.
class SensorSettings : public SorvikSensorSettings {
public:
    void setGain(u32 gain) { set(2, 0x2, gain); }
    void setBrightness(u32 brightness) { set(3, 0x4, brightness); }
    void setExposure(u32 steps, u32 lightMilliseconds)
    {
        set(5, 0x8, steps);
        set(12, 0x8, lightMilliseconds);
    }
    void setLightingMode(u32 mode) { set(6, 0x100, mode); }
    void setLightingCurrent(u32 code) { set(7, 0x10, code); }
    void setExternalStrobe5V(u32 mode) { set(9, 0x20, mode); }
    void setExternalStrobe24V(u32 mode) { set(10, 0x40, mode); }
    void setFramePeriod(u32 ticks) { set(11, 0x80, ticks); }

private:
    void set(u32 word, u32 flag, u32 value)
    {
        words[0] |= flag;
        words[word] = value;
    }
};

enum class FrameTiming : u32 { freeRun = 0, fixedRate = 1, triggered = 2 };

// These ask the unit's attributes.
FrameTiming getFrameTimingMode(const GrabixAcqUnit& unit);
u32 getReadoutModeIndex(const GrabixAcqUnit& unit);
u32 sorvikFramePeriodTicks(const GrabixAcqUnit& unit, Status& status); // of a 50 MHz clock
double computeLightingMaxCurrent(GrabixAcqUnit& unit, Status& status);
u32 lightingCurrentToCode(const GrabixAcqUnit& unit, double current);
