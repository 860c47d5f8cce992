// What follows from the black and the white level, in volts, on `Somav` and `Pudex`: the gain, the window of voltages
// that the converter spans with it, where in that window the levels lie, and how many bits the signal makes use of.
#pragma once

#include "attributes/managers.h"

struct GainGroup1Analog : ManagerDefaults<u32> {
    u32 getValue(AttributeOwner& owner, bool, Status& status) const;
    void setValue(AttributeOwner&, const u32&, bool, Status& status)
    {
        status.fail(GRABIX_ERROR_ATTRIBUTE_NOT_SETTABLE);
    }
};

struct GainVoltageGroup1Analog : ManagerDefaults<double> {
    double getValue(AttributeOwner& owner, bool, Status& status) const;
};

struct ADCBlackGroup1Analog : ManagerDefaults<u32> {
    u32 getValue(AttributeOwner& owner, bool, Status& status) const;
};

struct ADCWhiteGroup1Analog : ManagerDefaults<u32> {
    u32 getValue(AttributeOwner& owner, bool, Status& status) const;
};

// Of the bits of a component.
struct DynamicRangeGroup1Analog : ManagerDefaults<double> {
    double getValue(AttributeOwner& owner, bool, Status& status) const;
};

// Of the bits of a pixel.
struct ActualBitDepthGroup1Analog : ManagerDefaults<double> {
    double getValue(AttributeOwner& owner, bool, Status& status) const;
};
