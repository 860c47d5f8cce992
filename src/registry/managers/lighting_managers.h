// The light of a smart camera: its controller with the head that is connected, and two outputs for strobes beside it.
// The current is limited by the controller, by the head and, for strobes, by exposure and frame rate.
#pragma once

#include "registry/managers/live_manager.h"

struct SorvikLightingMode : LiveValue<SorvikLightingMode, u32> {
    using LiveValue::LiveValue;
    void prepareForAcquisition(GrabixAcqUnit& unit, Status& status) const;
    u32 observe(GrabixAcqUnit& unit, Status& status) const { return sorvikFramePeriodTicks(unit, status); }
    void send(GrabixAcqUnit& unit, u32 ticksBefore, Status& status) const;
};

enum class StrobeOutput { ttl5V, iso24V };

struct SorvikLightingExternal : LiveValue<SorvikLightingExternal, u32> {
    StrobeOutput output;

    SorvikLightingExternal(StrobeOutput output, u32 mode) : LiveValue(mode), output(output) {}
    void prepareForAcquisition(GrabixAcqUnit& unit, Status& status) const;
    u32 observe(GrabixAcqUnit& unit, Status& status) const { return sorvikFramePeriodTicks(unit, status); }
    void send(GrabixAcqUnit& unit, u32 ticksBefore, Status& status) const;
};

// Follows the desired current within the limits while it is automatic. A current that is written becomes the desired
// one too, and through that reaches the camera.
struct SorvikLightingUserSetCurrent : UnitManager<double> {
    static constexpr double automatic = -1;
    double value;

    explicit SorvikLightingUserSetCurrent(double value) : value(value) {}
    double getValue(GrabixAcqUnit& unit, bool, Status& status) const;
    void setValue(GrabixAcqUnit& unit, const double& current, bool running, Status& status);
    void prepareForAcquisition(GrabixAcqUnit& unit, Status& status) const;
};

// The camera may have another current than this, so a write that changes nothing here can still be sent.
struct SorvikLightingDesiredCurrent : LiveValue<SorvikLightingDesiredCurrent, double> {
    using LiveValue::LiveValue;
    void setValue(GrabixAcqUnit& unit, const double& current, bool running, Status& status);
    void send(GrabixAcqUnit& unit, u32, Status& status) const;
};

struct SorvikLightingMaxCurrent : UnitManager<double> {
    double getValue(GrabixAcqUnit& unit, bool, Status& status) const { return computeLightingMaxCurrent(unit, status); }
};

// Why the light gets less than the desired current, as a LightingCoercion.
struct SorvikLightingCurrentCoercion : UnitManager<u32> {
    u32 getValue(GrabixAcqUnit& unit, bool, Status& status) const;
};

enum class HeadLimit { continuousCurrent, strobeDutyCycle, strobeDuration, strobedCurrent };

// A limit of the light head. With a head from the file a write changes nothing.
struct SorvikUserLightingLimit : UnitManager<double> {
    HeadLimit limit;

    explicit SorvikUserLightingLimit(HeadLimit limit) : limit(limit) {}
    double getValue(GrabixAcqUnit& unit, bool, Status&) const;
    void setValue(GrabixAcqUnit& unit, const double& value, bool, Status& status) const;
};

// The name of the light head, empty when none is chosen. Writing "Other" chooses none.
struct SorvikLightingHead : UnitManager<std::string> {
    std::string getValue(GrabixAcqUnit& unit, bool, Status&) const;
    void setValue(GrabixAcqUnit& unit, const std::string& name, bool, Status& status) const;
};

// How long before the exposure the light goes on. Reads as whole steps of the sensor.
struct SorvikLightingRampupDelay : UnitManager<double> {
    double strobedMinimum;
    double value;

    explicit SorvikLightingRampupDelay(double strobedMinimum) : strobedMinimum(strobedMinimum), value(strobedMinimum) {}
    double getValue(GrabixAcqUnit& unit, bool, Status&) const;
    void setValue(GrabixAcqUnit&, const double& delay, bool, Status&) { value = delay; }
    void prepareForAcquisition(GrabixAcqUnit& unit, Status& status) const;
};
