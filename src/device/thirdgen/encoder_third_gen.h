// The encoder counter of the third generation and its dividers, all behind one request to the kernel driver.
#pragma once

#include "device/signals/encoder_control.h"

std::unique_ptr<EncoderCounter> makeEncoderCounterThirdGen(u32 device);
std::unique_ptr<EncoderScaler> makeEncoderScalerThirdGen(u32 device, u32 unit);
