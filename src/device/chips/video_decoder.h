// The video decoder of `Tavik` and `Gorup`. All its 64 registers are made anew from the unit's attributes each time.
#pragma once

#include <array>

#include "protocol/front_end_records.h"
#include "runtime/status.h"

class AttributeOwner;

// Values of IMG_ATTR_COLOR_IMAGE_REP. The lower ones are red, green and blue, together or alone.
enum ColorRepresentation : u32 { luminanceImage = 4, hueImage = 5, saturationImage = 6, hslImage = 15 };

constexpr bool isHSL(u32 representation)
{
    return representation == hueImage || representation == saturationImage || representation == hslImage;
}

// What a board knows of its decoder.
struct SamsungDecoderData {
    struct InputCalibration { // as it stands in the board's memory; 0 where nobody has measured
        float millivoltsPerStep = 0, highestWhite = 0, blackFactor = 0;
    };
    std::array<InputCalibration, 6> calibration{};
    u8 capabilities = 0;
    u32 boardSpecificInfo = 0;
};

// Returns what follows from the same settings for the color path behind the decoder.
ColorPathRecord programSamsungDecoder(const SamsungDecoderData& decoder, const AttributeOwner& unit, u32 device,
                                      Status& status);
