// The synthesizers with which second-generation boards make a clock for the camera out of a reference of 20 MHz.
#pragma once

#include "runtime/status.h"

class ClockGeneratorData {
public:
    virtual ~ClockGeneratorData() = default;

    // 0 Hz turns the clock off. A frequency that the chip can't make is GRABIX_ERROR_BAD_CLOCK_FREQUENCY, and nothing
    // is sent.
    virtual void program(u32 device, double hertz, Status& status) const = 0;
};

// 15625 Hz to 50 MHz, within 0.03 %.
class FS6377Data final : public ClockGeneratorData {
public:
    void program(u32 device, double hertz, Status& status) const override;
};

// 500 kHz to 50 MHz, within 0.5 %.
class CGS410Data final : public ClockGeneratorData {
public:
    void program(u32 device, double hertz, Status& status) const override;
};
