// The image sensor of a smart camera: how much of it is read out, exposure, gain and brightness, and the rectangles and
// times that follow from it.
#pragma once

#include <optional>

#include "grabix/attributes.h"
#include "registry/managers/live_manager.h"

// A mode that reads fewer lines. It is kept by another attribute; a change also rescales the unit's rectangles, for
// which the unit is reopened. All is put back when that fails.
struct SorvikReadoutMode : UnitManager<u32> {
    u32 internal;
    u32 scaledFor = 0; // the mode that the rectangles stand for while an invalid one is stored

    explicit SorvikReadoutMode(u32 internal) : internal(internal) {}
    u32 getValue(GrabixAcqUnit& unit, bool, Status& status) const { return unit.getAttributeU32(internal, status); }
    void setValue(GrabixAcqUnit& unit, const u32& mode, bool, Status& status);
    void prepareForAcquisition(GrabixAcqUnit& unit, Status& status) const;
};
struct SorvikPartialScan : SorvikReadoutMode {
    SorvikPartialScan() : SorvikReadoutMode(IMG_ATTR_SENSOR_PARTIAL_SCAN_INTERNAL) {}
};
struct SorvikBinning : SorvikReadoutMode {
    SorvikBinning() : SorvikReadoutMode(IMG_ATTR_SENSOR_BINNING_INTERNAL) {}
};

// Reads as what the sensor makes of it.
struct SorvikExposure : LiveValue<SorvikExposure, double> {
    using LiveValue::LiveValue;
    double getValue(GrabixAcqUnit& unit, bool, Status&) const;
    void prepareForAcquisition(GrabixAcqUnit& unit, Status& status) const;
    u32 observe(GrabixAcqUnit& unit, Status& status) const;
    void send(GrabixAcqUnit& unit, u32 currentCodeBefore, Status& status) const;
};
struct SorvikExposureMin : UnitManager<double> {
    double getValue(GrabixAcqUnit& unit, bool, Status&) const;
};
struct SorvikExposureMax : UnitManager<double> {
    double getValue(GrabixAcqUnit& unit, bool, Status&) const;
};
struct SorvikExposureInc : UnitManager<double> {
    double getValue(GrabixAcqUnit& unit, bool, Status&) const;
};

struct SorvikGain : LiveValue<SorvikGain, u32> {
    using LiveValue::LiveValue;
    void prepareForAcquisition(GrabixAcqUnit& unit, Status& status) const;
    void send(GrabixAcqUnit& unit, u32, Status& status) const;
};
struct SorvikGainMax : UnitManager<u32> {
    u32 getValue(GrabixAcqUnit& unit, bool, Status&) const;
};
struct SorvikBrightness : LiveValue<SorvikBrightness, u32> {
    using LiveValue::LiveValue;
    void prepareForAcquisition(GrabixAcqUnit& unit, Status& status) const;
    void send(GrabixAcqUnit& unit, u32, Status& status) const;
};

// As many as the board delivers until something else is asked for.
struct SorvikBitsPerPixel : UnitManager<u32> {
    std::optional<u32> asked;

    u32 getValue(GrabixAcqUnit& unit, bool, Status& status) const;
    void setValue(GrabixAcqUnit&, const u32& value, bool, Status&) { asked = value; }
    void prepareForAcquisition(GrabixAcqUnit& unit, Status& status) const;
};

// Begins as the whole sensor.
struct SorvikMaxImageRect : UnitManager<Rect> {
    Rect value;

    void attach(GrabixAcqUnit& unit);
    Rect getValue(GrabixAcqUnit&, bool, Status&) const { return value; }
    void setValue(GrabixAcqUnit&, const Rect& rect, bool, Status&);
    void prepareForAcquisition(GrabixAcqUnit& unit, Status& status) const;
};
struct SorvikSyncRect : UnitManager<Rect> {
    Rect getValue(GrabixAcqUnit& unit, bool, Status&) const;
};

// A camera that runs freely delivers its slowest frame in time; one that waits for triggers has as long as was asked.
struct SorvikFrameTimeout : UnitManager<u32> {
    u32 milliseconds;

    explicit SorvikFrameTimeout(u32 milliseconds) : milliseconds(milliseconds) {}
    u32 getValue(GrabixAcqUnit& unit, bool, Status& status) const;
    void setValue(GrabixAcqUnit&, const u32& value, bool, Status&) { milliseconds = value; }
};

// Writing true sends a trigger, if the configuration in force has one on the software line.
struct SorvikSendSoftwareTrigger : UnitManager<Bool32> {
    bool configured = false;

    Bool32 getValue(GrabixAcqUnit&, bool, Status&) const { return {}; }
    void setValue(GrabixAcqUnit& unit, const Bool32& send, bool running, Status& status) const;
    void prepareForAcquisition(GrabixAcqUnit& unit, Status&);
};
