// The converter of `Somav` and `Pudex`: the offset of its black level, and the filter that takes the color carrier out
// of the video signal and corrects the gain.
#pragma once

#include <array>

#include "protocol/front_end_records.h"
#include "runtime/status.h"

class AttributeOwner;

// Neutral until a board has been read.
struct AnalogCalibration {
    static constexpr u32 channels = 4, gains = 4;
    std::array<float, channels* gains> gainFactors = {1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1};
    u32 offsetBase = 384;
};

// Words that can't be a board's are GRABIX_ERROR_CALIBRATION_CORRUPT.
void checkCalibration(u32 device, Status& status);
AnalogCalibration readAnalogCalibration(u32 device, Status& status);

u16 computeOffsetCode(const AttributeOwner& unit, const AnalogCalibration& calibration, Status& status);

// At some numbers of samples a line the carrier falls on half the sample rate, where no filter can take it out:
// GRABIX_ERROR_BAD_CHROMA_FILTER.
ChromaFilter buildChromaFilter(const AttributeOwner& unit, const AnalogCalibration& calibration, Status& status);
