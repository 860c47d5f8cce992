// Creates pulses for imgPulseCreate(), imgPulseCreate2() and imgPulseStart_Tsl().
#pragma once

#include "api/signal_numbers.h"
#include "device/signals/pulses.h"

// The parameters of imgPulseCreate2().
struct PulseRequest {
    u32 timebase, delay, width;
    Signal gate;
    u32 gatePolarity;
    Signal output;
    u32 outputPolarity;
    u32 mode;
};

// Does everything that imgPulseCreate2() does, and returns its status.
i32 createPulse(const PulseRequest& request, Pulse::Disposal disposal, u32* id);
