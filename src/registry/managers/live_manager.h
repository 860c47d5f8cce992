// For values that a smart camera holds too.
#pragma once

#include "device/smartcamera/smart_camera.h"
#include "registry/managers/unit_manager.h"

// Keeps a value, which the commit brings to the camera. While the configuration is in force a new one must pass its
// check and is sent at once; when that fails the old one stays. A manager adds
//
//     void send(GrabixAcqUnit&, u32 before, Status&) const;
//
// and may observe something before the value changes, to compare with afterwards.
template <class Manager, class T>
struct LiveValue : UnitManager<T> {
    T value;

    explicit LiveValue(T value) : value(value) {}
    u32 observe(GrabixAcqUnit&, Status&) const { return 0; }
    T getValue(GrabixAcqUnit&, bool, Status&) const { return value; }
    void setValue(GrabixAcqUnit& unit, const T& newValue, bool running, Status& status)
    {
        if (status.failed() || newValue == value) return;
        const auto& manager = static_cast<const Manager&>(*this);
        const u32 before = manager.observe(unit, status);
        storeIfAccepted(value, newValue, status, [&] {
            if (!running) return;
            manager.prepareForAcquisition(unit, status);
            if (status.ok()) manager.send(unit, before, status);
        });
    }
};

// Nothing is sent after an error.
void sendSensorSettings(GrabixAcqUnit& unit, const SensorSettings& settings, Status& status);

// Is what another attribute stores fit to acquire with?
void prepareAttribute(const GrabixAcqUnit& unit, u32 id, Status& status);

// A change of exposure or lighting moves the fastest frame rate. A camera that runs freely gets its new period, unless
// it is the one from before; a fixed rate must still be possible.
void followFrameRate(const GrabixAcqUnit& unit, u32 ticksBefore, SensorSettings& settings, Status& status);

// Strobes may get less current when they are longer or come more often. An automatic current follows, unless its code
// is the one from before; a fixed one must still be allowed. The camera may have a higher code than either, from a
// desired current: that is taken back when it has become too much.
void followLightingCurrent(GrabixAcqUnit& unit, u32 codeBefore, SensorSettings& settings, Status& status);
