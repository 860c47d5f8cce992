// Making a pulse, which the bindings do too.
#pragma once

#include "api/signal_numbers.h"
#include "device/signals/pulses.h"

// A pulse as a caller describes it.
struct PulseRequest {
    u32 timebase, delay, width;
    Signal gate;
    u32 gatePolarity;
    Signal output;
    u32 outputPolarity;
    u32 mode;
};

// All of imgPulseCreate2, with its frame.
i32 createPulse(const PulseRequest& request, Pulse::Disposal disposal, u32* id);
