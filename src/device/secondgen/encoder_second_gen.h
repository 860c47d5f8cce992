// The encoder of the second generation: a counter of the timing chip divides its steps. Nothing counts the position.
#pragma once

#include "device/routing/ozu.h"
#include "device/signals/encoder_control.h"

std::unique_ptr<EncoderCounter> makeEncoderCounterOzuBased();
std::unique_ptr<EncoderScaler> makeEncoderScalerOzuBased(OzuResourceManager& chip, u32 unit);

// For drives, pulses and gates that follow the scaled encoder, which is that of unit 0. Counting begins. None after an
// error.
OzuCounterHandle useEncoderDivider(EncoderControl& encoder, Status& status);
