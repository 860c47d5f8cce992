// The light head is the lamp that is connected to a smart camera. These functions compute how much current it may get.
// The highest current of the lighting controller is 100. Times are in milliseconds, and duty cycles in percent.
#pragma once

#include <string>
#include <vector>

#include "runtime/status.h"

// Durations, duty cycles and currents may exceed their limits by this amount. Lights are often used exactly at a limit,
// and camera files round the values to six decimals.
inline constexpr double lightRounding = 1e-4;

enum LightingMode : u32 { lightOff = 0, continuousLight = 1, strobedLight = 2 };

struct LightHeadConfiguration {
    struct Point {
        double duration = 0, current = 0;
    };

    std::string lightHeadName; // the name of the light head; empty if none is selected, even if the user has set limits
    double maxCurrentContinuous = 0;
    double maxDutyCycleStrobed = 0;
    std::vector<Point> curve = {Point()}; // the highest current for strobes of each duration; never empty

    bool isFinite() const;
    void check(double leastCurrent, Status& status) const; // fails if a limit is invalid, or below leastCurrent
};

// The highest currents of the lighting controller. Strobes can have the current `strobed` up to the duty cycle
// `dutyCycleAtStrobed`. With longer duty cycles, they can have less.
struct LightingHardwareLimits {
    double continuous = 0, strobed = 0;
    double dutyCycleAtStrobed = 0;
};

// The reason why the current can't be higher.
enum class LightingCoercion : u32 {
    none = 0,
    hardware = 1,
    dutyCycle = 2,      // too high for strobes, so they only get maxCurrentContinuous
    strobeDuration = 3, // longer than the last point of the curve, so they only get maxCurrentContinuous
    lightHead = 4,
};

struct LightingLimit {
    double current = 0;
    LightingCoercion reason = LightingCoercion::none;
};

double dutyCycleOf(double duration, double frameRate);

LightingLimit limitContinuousLight(const LightHeadConfiguration& head, const LightingHardwareLimits& hardware);
LightingLimit limitStrobedLight(const LightHeadConfiguration& head, const LightingHardwareLimits& hardware,
                                double duration, double frameRate);

// The controller gets a current as a code from 0 to 95. `highest` is the highest current of the controller.
u32 lightingCurrentToCode(double current, double highest); // returns the nearest code
u32 highestCodeWithin(double limit, double highest);       // returns the highest code that doesn't exceed the limit
