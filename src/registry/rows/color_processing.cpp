// How the color decoder of `Tavik` and `Gorup` separates brightness from color, and processes red, green and blue.
#include "registry/rows/unit_rows.h"

namespace {

// One of several modes of the decoder, from 0 to `highest`.
AttributeRegistryRecord colorChoice(AttributeName name, const char* displayName, u32 initially, u32 highest, i32 error,
                                    Models models = colorAnalog)
{
    // A start value must not exceed `highest`, but may equal it: the luminance comb starts at 2
    // with a highest of 2, so 0, 1 and 2 pass, and 3 fails with GRABIX_ERROR_BAD_LUMA_COMB. Since
    // `models` defaults to both color models, a choice that only `Gorup` has must name it.
    return attribute(name, displayName, 1, always, untilArmed,
                     {on(models, Simple(initially, InRange(0u, highest, error)))});
}

// An on/off stage of the decoder. It takes no error code, because there is no range to check.
AttributeRegistryRecord filterSwitch(AttributeName name, const char* displayName)
{
    // These filters start switched off, and can be changed only until the unit is armed.
    return attribute(name, displayName, 1, always, untilArmed, {on(colorAnalog, Simple(false))});
}

// Red, green and blue share their limits and differ only in the error code, so a failure tells
// which of the three was refused.
AttributeRegistryRecord gain(AttributeName name, const char* displayName, i32 error)
{
    // The start of 1.0 leaves a color as it is. The upper limit is 1.198 and not 1.2, so writing
    // 1.2 fails.
    return attribute(name, displayName, 1, always, untilArmed,
                     {on(colorAnalog, Simple(1.0, InRange(0.8, 1.198, error)))});
}

} // namespace

// The models of a row decide who has it: the rows on hue, saturation and luminance name `Gorup`
// alone, and the other decoder settings cover `Tavik` as well.
AttributeRows colorProcessingRows()
{
    // The chrominance phase has no value of its own. It redirects to IMG_ATTR_COLOR_TINT, whose
    // row in colorFrontEndRows holds the start of 0 and the limits of -180 and 180, so a change
    // there affects both ids. The two coring levels both start at 3, but RGB coring ends there,
    // while HSL coring goes up to 255.
    return {
        // ---- Brightness.
        colorChoice(ID(IMG_ATTR_COLOR_LUMA_BANDWIDTH), "Luminance Bandwidth", 0, 3, GRABIX_ERROR_BAD_LUMA_BANDWIDTH),
        colorChoice(ID(IMG_ATTR_COLOR_LUMA_COMB), "Luminance Comb Lines", 2, 2, GRABIX_ERROR_BAD_LUMA_COMB),
        filterSwitch(ID(IMG_ATTR_COLOR_PEAKING_ENABLE), "Luminance Peaking Filter"),
        unusedAttribute(ID(IMG_ATTR_COLOR_PEAKING_LEVEL), "Peaking Level"),

        // ---- Color.
        colorChoice(ID(IMG_ATTR_COLOR_CHROMA_PROCESS), "Chrominance Processing", 1, 2,
                    GRABIX_ERROR_BAD_CHROMA_PROCESSING),
        colorChoice(ID(IMG_ATTR_COLOR_CHROMA_BANDWIDTH), "Chrominance Bandwidth", 0, 1,
                    GRABIX_ERROR_BAD_CHROMA_BANDWIDTH),
        colorChoice(ID(IMG_ATTR_COLOR_CHROMA_COMB), "Chrominance Comb Lines", 2, 2, GRABIX_ERROR_BAD_CHROMA_COMB),
        filterSwitch(ID(IMG_ATTR_COLOR_CHROMA_TRAP), "Chrominance Trap"),
        attribute(ID(IMG_ATTR_COLOR_CHROMA_PHASE), "Chrominance Phase", 4, always, untilArmed,
                  {on(colorAnalog, Redirect<double>(IMG_ATTR_COLOR_TINT))}),

        // ---- Red, green and blue.
        colorChoice(ID(IMG_ATTR_COLOR_RGB_CORING_LEVEL), "RGB Coring Level", 3, 3, GRABIX_ERROR_BAD_RGB_CORING),
        gain(ID(IMG_ATTR_COLOR_GAIN_RED), "Red Gain", GRABIX_ERROR_BAD_RED_GAIN),
        gain(ID(IMG_ATTR_COLOR_GAIN_GREEN), "Green Gain", GRABIX_ERROR_BAD_GREEN_GAIN),
        gain(ID(IMG_ATTR_COLOR_GAIN_BLUE), "Blue Gain", GRABIX_ERROR_BAD_BLUE_GAIN),

        // ---- Hue, saturation and luminance.
        colorChoice(ID(IMG_ATTR_COLOR_HSL_CORING_LEVEL), "HSL Coring Level", 3, 255, GRABIX_ERROR_BAD_HSL_CORING,
                    Gorup),
        colorChoice(ID(IMG_ATTR_COLOR_HUE_REPLACE_VALUE), "Hue Replacement Value", 0, 255, GRABIX_ERROR_BAD_HSL_HUE,
                    Gorup),
        attribute(ID(IMG_ATTR_COLOR_HUE_OFFS_ANGLE), "Hue Offset Angle", 1, always, untilArmed, // in degrees
                  {on(Gorup, Simple(0.0, InRange(-180.0, 180.0, GRABIX_ERROR_BAD_HUE_OFFSET)))}),

        // Compatibility: this attribute exists, but can't be read or written.
        attribute(ID(IMG_ATTR_COLOR_IMAGE_X_SHIFT_REF), "Tamber Image X Shift Reference", 4, never, never,
                  {on(group1Analog, Simple(0u))}),
    };
}
