// The type of the images that a unit delivers, and the meaning of their pixels.
#include "registry/managers/analog_range_managers.h"
#include "registry/managers/pixel_format_managers.h"
#include "registry/rows/unit_rows.h"

namespace {

// The library doesn't apply these gains to images. An application that decodes a Bayer image can read them.
AttributeRegistryRecord bayerGain(AttributeName name, const char* displayName)
{
    // A gain of 1.0 changes nothing when a decoder multiplies by it, so an application that never
    // sets the gains gets plain colors. They can be written at any time, even while the unit is
    // armed.
    return attribute(name, displayName, 1, always, always, {on(frameGrabbers, Simple(1.0))});
}

} // namespace

// The image type, the dynamic range and the actual bit depth come from managers and can't be
// written. An application changes the settings of the pixel format instead.
AttributeRows imageTypeRows()
{
    // The value of the Bayer pattern until an application writes one. All 32 bits are set, so code
    // that reads it into a signed 32-bit integer sees -1.
    constexpr u32 unknownPattern = 0xFFFFFFFF;
    // The highest color representation depends on the model: 5 is accepted on `Gorup`, but on
    // `Tavik`, which ends at 4, it fails with GRABIX_ERROR_BAD_COLOR_FORMAT. Red and blue can be
    // swapped only on `group1Digital`, and there SwapRGBAllowed has to agree; the analog models
    // are held at false.
    return {
        attribute(ID(IMG_ATTR_IMAGE_TYPE), "Image Type", 1, always, never, {on(allModels, ImageTypeManager())}),
        attribute(ID(IMG_ATTR_UNSIGNED_16BIT_IMAGE), "Unsigned 16Bit Image", 1, always, untilArmed,
                  {on(allModels, Simple(false))}),

        attribute(ID(IMG_ATTR_DYNAMIC_RANGE), "Dynamic Range", 1, always, never,
                  {on(group1Analog, DynamicRangeGroup1Analog())}),
        attribute(ID(IMG_ATTR_ACTUAL_BIT_DEPTH), "Actual Bit Depth", 8, always, never,
                  {on(group1Analog, ActualBitDepthGroup1Analog())}),

        attribute(ID(IMG_ATTR_COLOR_REP), "Color Representation", 8, always, untilArmed,
                  {on(Tavik, Simple(3u, InRange(0u, 4u, GRABIX_ERROR_BAD_COLOR_FORMAT))),
                   on(Gorup, Simple(3u, InRange(0u, 7u, GRABIX_ERROR_BAD_COLOR_FORMAT))),
                   on(allModels & ~colorAnalog, Simple(4u, InRange(0u, 7u, GRABIX_ERROR_BAD_COLOR_FORMAT)))}),
        attribute(ID(IMG_ATTR_SWAP_RGB), "Swap RGB", 8, always, stateOpen,
                  {on(colorAnalog | group1Analog, only(false)), on(group1Digital, Simple(false, SwapRGBAllowed()))}),

        attribute(ID(IMG_ATTR_BAYER_PATTERN), "Bayer Pattern", 1, always, always,
                  {on(frameGrabbers, Simple(unknownPattern))}),
        bayerGain(ID(IMG_ATTR_BAYER_RED_GAIN), "Bayer Red Gain"),
        bayerGain(ID(IMG_ATTR_BAYER_GREEN_GAIN), "Bayer Green Gain"),
        bayerGain(ID(IMG_ATTR_BAYER_BLUE_GAIN), "Bayer Blue Gain"),
    };
}
