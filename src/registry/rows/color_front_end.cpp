// Color from an analog video signal: the picture controls of the color decoder on `Tavik` and `Gorup`, the code for the
// color format of an image, and the part of a line in which the black level is measured. `Tamber` is an older method to
// get color images. Its settings have no effect, and most of them are only unused ids.
#include "registry/managers/pixel_format_managers.h"
#include "registry/rows/unit_rows.h"

namespace {

// Gives the four picture controls one shape, so a row states only its start value, its limits and
// its error code. The numbers are taken as double, so whole-number arguments such as -50 and 50
// are converted here and the control still holds a fraction. The start value has to lie within the
// limits, as it does in the four calls below.
AttributeRegistryRecord pictureControl(AttributeName name, const char* displayName, double initially, double lowest,
                                       double highest, i32 error)
{
    // Contrast, for example, starts at 1 and accepts 0.4 to 1.5, so 1.6 fails with
    // GRABIX_ERROR_BAD_CONTRAST. The only entry is for `colorAnalog`, and writing is allowed only
    // until the unit is armed.
    return attribute(name, displayName, 1, always, untilArmed,
                     {on(colorAnalog, Simple(initially, InRange(lowest, highest, error)))});
}

// Compatibility: the attribute exists, but can't be read or written.
AttributeRegistryRecord inaccessibleVoltage(AttributeName name, const char* displayName)
{
    // The first `never` refuses reading and the second refuses writing. The 0.0 makes this an
    // attribute of type double, and gives `group1Analog` an entry, although the value can't be
    // reached.
    return attribute(name, displayName, 4, never, never, {on(group1Analog, Simple(0.0))});
}

// The start value is a parameter because `Relup` and `group1Analog` begin at different samples, 75
// and 103, under the same limits.
auto clampStart(u32 initially)
{
    // The limits are fixed and don't depend on the clamp stop. The suffix `u` keeps them the same
    // type as the u32 value that they are compared with.
    return Simple(initially, InRange(0u, 255u, GRABIX_ERROR_BAD_CLAMP_START));
}
// Counterpart of clampStart, but with a lower limit that moves.
auto clampStop(u32 initially)
{
    // The lower limit is the value of IMG_ATTR_CLAMP_START, and only the upper limit, 255, is a
    // constant. To move the window, set the start first. From 103 to 117, a move to 50 to 60 works
    // if 50 is written before 60, but a stop of 60 is below the old start of 103 and fails with
    // GRABIX_ERROR_BAD_CLAMP_STOP.
    return Simple(initially, InRangeAttrConst(IMG_ATTR_CLAMP_START, 255, GRABIX_ERROR_BAD_CLAMP_STOP));
}

} // namespace

// Each row ties an id to a display name, a rule for reading, a rule for writing, and one entry for
// each set of models. The helpers above fill in what similar rows share.
AttributeRows colorFrontEndRows()
{
    // The one color format of the models that aren't analog grabbers. The row below passes it to
    // `only`, together with the error code for other values.
    constexpr u32 formatByBitsPerPixel = 17;
    // The entries of the first row split the models into color analog, monochrome analog and the
    // rest, and `~analogGrabbers` keeps the last set apart from the other two. The clamp window
    // starts at 75 to 105 on `Relup` and at 103 to 117 on `group1Analog`; the color models have no
    // entry for it.
    return {
        attribute(ID(IMG_ATTR_COLOR_IMAGE_REP), "Color Image Representation", 1, always, untilArmed,
                  {on(colorAnalog, ColorBoardImageRep()), on(monochromeAnalog, MonochromeBoardImageRep()),
                   on(allModels & ~analogGrabbers, only(formatByBitsPerPixel, GRABIX_ERROR_BAD_COLOR_FORMAT))}),

        // ---- Picture controls.
        attribute(ID(IMG_ATTR_COLOR_NTSC_SETUP_ENABLE), "NTSC Setup Enable", 1, always, untilArmed,
                  {on(colorAnalog, Simple(true))}),
        pictureControl(ID(IMG_ATTR_COLOR_BRIGHTNESS), "Color Brightness", 0, -50, 50, GRABIX_ERROR_BAD_BRIGHTNESS),
        pictureControl(ID(IMG_ATTR_COLOR_CONTRAST), "Color Contrast", 1, 0.4, 1.5, GRABIX_ERROR_BAD_CONTRAST),
        pictureControl(ID(IMG_ATTR_COLOR_SATURATION), "Color Saturation", 1, 0.5, 1.5, GRABIX_ERROR_BAD_SATURATION),
        pictureControl(ID(IMG_ATTR_COLOR_TINT), "Color Tint", 0, -180, 180, GRABIX_ERROR_BAD_TINT), // in degrees

        // ---- The part of a line in which the black level is measured.
        attribute(ID(IMG_ATTR_CLAMP_START), "Clamp Start", 8, always, stateOpen,
                  {on(Relup, clampStart(75)), on(group1Analog, clampStart(103))}),
        attribute(ID(IMG_ATTR_CLAMP_STOP), "Clamp Stop", 8, always, stateOpen,
                  {on(Relup, clampStop(105)), on(group1Analog, clampStop(117))}),

        // ---- Tamber.
        attribute(ID(IMG_ATTR_COLOR_MODE), "Tamber Mode", 4, always, untilArmed, {on(allModels, Simple(0u))}),
        inaccessibleVoltage(ID(IMG_ATTR_COLOR_LOW_REF_VOLT), "Tamber Black Reference Volts"),
        inaccessibleVoltage(ID(IMG_ATTR_COLOR_HIGH_REF_VOLT), "Tamber White Reference Volts"),
        unusedAttribute(ID(IMG_ATTR_COLOR_WHITE_REF), "Tamber White Reference"),
        unusedAttribute(ID(IMG_ATTR_COLOR_BLACK_REF), "Tamber Black Reference"),
        unusedAttribute(ID(IMG_ATTR_COLOR_CLAMP_START), "Tamber Clamp Start"),
        unusedAttribute(ID(IMG_ATTR_COLOR_CLAMP_STOP), "Tamber Clamp Stop"),
        unusedAttribute(ID(IMG_ATTR_COLOR_ZERO_START), "Tamber Zero Start"),
        unusedAttribute(ID(IMG_ATTR_COLOR_ZERO_STOP), "Tamber Zero Stop"),
        unusedAttribute(ID(IMG_ATTR_COLOR_AVG_COUNT), "Tamber Average Count"),
        unusedAttribute(ID(IMG_ATTR_COLOR_SW_CHROMA_FILTER), "Tamber Chrominance Filter"),
        unusedAttribute(ID(IMG_ATTR_COLOR_NTSC_SETUP_VALUE), "NTSC Setup Value"),
        unusedAttribute(ID(IMG_ATTR_COLOR_SW_POST_GAIN), "Tamber Post Processing Gain"),
        unusedAttribute(ID(IMG_ATTR_COLOR_BURST_START), "Tamber Burst Start"),
        unusedAttribute(ID(IMG_ATTR_COLOR_BURST_STOP), "Tamber Burst Stop"),
        unusedAttribute(ID(IMG_ATTR_COLOR_BLANK_START), "Tamber Blank Start"),
        unusedAttribute(ID(IMG_ATTR_COLOR_BLANK_STOP), "Tamber Blank Stop"),
        unusedAttribute(ID(IMG_ATTR_COLOR_IMAGE_X_SHIFT), "Tamber Image X Shift"),
        unusedAttribute(ID(IMG_ATTR_COLOR_GAIN), "Tamber Gain"),
        unusedAttribute(ID(IMG_ATTR_COLOR_CLAMP_START_REF), "Tamber Clamp Start Reference"),
        unusedAttribute(ID(IMG_ATTR_COLOR_CLAMP_STOP_REF), "Tamber Clamp Stop Reference"),
        unusedAttribute(ID(IMG_ATTR_COLOR_ZERO_START_REF), "Tamber Zero Start Reference"),
        unusedAttribute(ID(IMG_ATTR_COLOR_ZERO_STOP_REF), "Tamber Zero Stop Reference"),
        unusedAttribute(ID(IMG_ATTR_COLOR_BURST_START_REF), "Tamber Burst Start Reference"),
        unusedAttribute(ID(IMG_ATTR_COLOR_BURST_STOP_REF), "Tamber Burst Stop Reference"),
        unusedAttribute(ID(IMG_ATTR_COLOR_BLANK_START_REF), "Tamber Blank Start Reference"),
        unusedAttribute(ID(IMG_ATTR_COLOR_BLANK_STOP_REF), "Tamber Blank Stop Reference"),
        unusedAttribute(ID(IMG_ATTR_GENLOCK_SWITCH_CHAN), "Generation Lock Switch Channel"),
        unusedAttribute(ID(IMG_ATTR_ZERO_START), "Zero Start"),
        unusedAttribute(ID(IMG_ATTR_ZERO_STOP), "Zero Stop"),
    };
}
