// How fast a smart camera delivers frames. Left alone it runs as fast as sensor, exposure and light allow; a rate that
// is written fixes it; and a trigger for each buffer leaves neither a say.
#pragma once

#include "registry/managers/live_manager.h"

struct SorvikMaxFrameRate : UnitManager<double> {
    double getValue(GrabixAcqUnit& unit, bool, Status& status) const;
};

// Keeps the fixed rate, and reads as the fastest while that doesn't hold.
struct SorvikFrameRateInternal : LiveValue<SorvikFrameRateInternal, double> {
    using LiveValue::LiveValue;
    double getValue(GrabixAcqUnit& unit, bool, Status& status) const;
    void setValue(GrabixAcqUnit& unit, const double& rate, bool running, Status& status);
    void prepareForAcquisition(GrabixAcqUnit& unit, Status& status) const;
    u32 observe(GrabixAcqUnit& unit, Status& status) const { return getLightingCode(unit, status); }
    void send(GrabixAcqUnit& unit, u32 lightingCodeBefore, Status& status) const;
};

struct SorvikFixedFrameRateMode : LiveValue<SorvikFixedFrameRateMode, Bool32> {
    using LiveValue::LiveValue;
    void setValue(GrabixAcqUnit& unit, const Bool32& fixed, bool running, Status& status);
    u32 observe(GrabixAcqUnit& unit, Status& status) const { return getLightingCode(unit, status); }
    void send(GrabixAcqUnit& unit, u32 lightingCodeBefore, Status& status) const;
};

// Writing it fixes the rate, also when the rate is then refused.
struct SorvikFrameRateUserOnly : UnitManager<double> {
    double getValue(GrabixAcqUnit& unit, bool, Status& status) const;
    void setValue(GrabixAcqUnit& unit, const double& rate, bool, Status& status) const;
};
