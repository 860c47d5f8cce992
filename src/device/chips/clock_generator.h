// The chips that generate a clock for the camera on second-generation boards, from a reference clock of 20 MHz.
#pragma once

#include "runtime/status.h"

class ClockGeneratorData {
public:
    virtual ~ClockGeneratorData() = default;

    // 0 Hz turns the clock off. If the chip can't generate the frequency, this fails with
    // GRABIX_ERROR_BAD_CLOCK_FREQUENCY, and sends nothing.
    virtual void program(u32 device, double hertz, Status& status) const = 0;
};

// Generates 15625 Hz to 50 MHz, with an error of up to 0.03 %.
class FS6377Data final : public ClockGeneratorData {
public:
    void program(u32 device, double hertz, Status& status) const override;
};

// Generates 500 kHz to 50 MHz, with an error of up to 0.5 %.
class CGS410Data final : public ClockGeneratorData {
public:
    void program(u32 device, double hertz, Status& status) const override;
};
