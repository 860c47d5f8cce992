#include "device/smartcamera/sensor.h"

#include <algorithm>

namespace {

constexpr u32 maxExposureCount = (1 << 21) - 1;

constexpr Sensor vga = {
    .width = 640,
    .height = 480,
    .totalWidth = 648,
    .totalHeight = 494,
    .maxGain = 511,
    .exposureStep = 0.0312,
    .exposureOffset = 0.00508,
    .maxExposure = 2000,
    .strobeSteps = {525, 284, 176, 262},
    .maxFrameRate = {60, 109, 175, 114},
};

constexpr Sensor sxga = {
    .width = 1280,
    .height = 1024,
    .totalWidth = 1360,
    .totalHeight = 1040,
    .maxGain = 511,
    .exposureStep = 0.0716,
    .exposureOffset = 0.00508,
    .maxExposure = 2000,
    .strobeSteps = {1068, 578, 345, 534},
    .maxFrameRate = {13, 23, 39, 26},
};

} // namespace

double Sensor::exposureLimit() const
{
    return exposureStep * maxExposureCount + exposureOffset;
}

double Sensor::fastestFrameRate(u32 readoutMode, double lightTime, bool strobed, double triggerDelay) const
{
    double period = exposureStep + lightTime + 0.00002;
    if (strobed) period += strobeSteps[readoutMode] * exposureStep;
    return std::min(1000 / std::max(period, triggerDelay), maxFrameRate[readoutMode]);
}

const Sensor* findSensor(u32 type)
{
    switch (type) {
    case 0: return &vga;
    case 2: return &sxga;
    default: return nullptr;
    }
}

u32 readoutModeOf(u32 partialScan, u32 binning)
{
    const u32 mode = partialScan + 3 * binning;
    return mode < 4 ? mode : 0;
}
