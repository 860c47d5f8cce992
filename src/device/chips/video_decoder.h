// The video decoder of `Tavik` and `Gorup`. All its 64 registers are computed from the unit's attributes each time.
#pragma once

#include <array>

#include "protocol/front_end_records.h"
#include "runtime/status.h"

class AttributeOwner;

// Values of IMG_ATTR_COLOR_IMAGE_REP. The values below 4 stand for red, green and blue, together or alone.
enum ColorRepresentation : u32 { luminanceImage = 4, hueImage = 5, saturationImage = 6, hslImage = 15 };

constexpr bool isHSL(u32 representation)
{
    return representation == hueImage || representation == saturationImage || representation == hslImage;
}

// The data of a board about its decoder.
struct SamsungDecoderData {
    struct InputCalibration { // as in the board's memory; 0 for values that weren't measured
        float millivoltsPerStep = 0, highestWhite = 0, blackFactor = 0;
    };
    std::array<InputCalibration, 6> calibration{};
    u8 capabilities = 0;
    u32 boardSpecificInfo = 0;
};

// Programs the decoder. Returns the matching settings for the color path behind it.
ColorPathRecord programSamsungDecoder(const SamsungDecoderData& decoder, const AttributeOwner& unit, u32 device,
                                      Status& status);
