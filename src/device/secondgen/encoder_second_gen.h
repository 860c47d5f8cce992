// The encoder of the second generation. A counter of the timing chip divides its steps. These boards don't count its
// position.
#pragma once

#include "device/routing/ozu.h"
#include "device/signals/encoder_control.h"

std::unique_ptr<EncoderCounter> makeEncoderCounterOzuBased();
std::unique_ptr<EncoderScaler> makeEncoderScalerOzuBased(OzuResourceManager& chip, u32 unit);

// Enables the encoder, and returns the counter that divides its steps. Drives, pulses and gates that follow the scaled
// encoder use this counter as their source. Returns nullptr after an error.
OzuCounterHandle useEncoderDivider(EncoderControl& encoder, Status& status);
