// The image sensors of smart cameras: their size, and how exposure and frame rate depend on each other. Times are in
// milliseconds.
#pragma once

#include <array>

#include "attributes/value_types.h"

struct Sensor {
    u32 width, height;
    u32 totalWidth, totalHeight; // with the lines and pixels that carry no image
    u32 maxGain;
    double exposureStep, exposureOffset, maxExposure;

    // For each readout mode.
    std::array<u32, 4> strobeSteps;
    std::array<double, 4> maxFrameRate;

    // An exposure is a whole number of steps, plus the offset.
    u32 countSteps(double time) const { return toU32(time / exposureStep + 0.5); }
    double exposureInUse(double exposure) const { return exposureOffset + exposureStep * countSteps(exposure); }
    double exposureLimit() const; // the most that the camera can count

    // Light is on for the exposure and the ramp-up before it. A strobe needs time of its own, and a frame that waits
    // for a delayed trigger takes at least the delay.
    double fastestFrameRate(u32 readoutMode, double lightTime, bool strobed, double triggerDelay) const;
};

// By the sensor type in a board's information. None for a type without a sensor.
const Sensor* findSensor(u32 type);

// Full frame, half, quarter, binned. What can't be combined counts as the full frame.
u32 readoutModeOf(u32 partialScan, u32 binning);
