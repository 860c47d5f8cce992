// The light head at a smart camera's lighting controller, and how much current it may get. Currents share one unit,
// times are in milliseconds and duty cycles in percent.
#pragma once

#include <string>
#include <vector>

#include "runtime/status.h"

// A light is often run just at a limit. In a camera file, which has six decimals, it and the frame rate are rounded,
// and so much more than the limit still counts as within it.
inline constexpr double lightRounding = 1e-4;

enum LightingMode : u32 { lightOff = 0, continuousLight = 1, strobedLight = 2 };

struct LightHeadConfiguration {
    struct Point {
        double duration = 0, current = 0;
    };

    std::string fullKey; // names the head; empty when none is chosen and its limits are the user's own
    double maxCurrentContinuous = 0;
    double maxDutyCycleStrobed = 0;
    std::vector<Point> curve = {Point()}; // the most for strobes of that duration; never empty

    bool isFinite() const;
    void check(double leastCurrent, Status& status) const; // can a controller keep to these limits?
};

// What the controller itself can give. A strobe may have more than continuous light while its duty cycle is short.
struct LightingHardwareLimits {
    double continuous = 0, strobed = 0;
    double dutyCycleAtStrobed = 0;
};

// Why the current can't be higher.
enum class LightingCoercion : u32 {
    none = 0,
    hardware = 1,
    dutyCycle = 2,      // too much for strobes: the head's continuous limit holds
    strobeDuration = 3, // longer than the head's curve: the same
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

// The controller takes currents as codes from 0 to 95, for the highest that it can give.
u32 lightingCurrentToCode(double current, double highest); // the nearest
u32 highestCodeWithin(double limit, double highest);
