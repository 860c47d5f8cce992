// How a unit samples a line, and turns each sample into a pixel: the number of bits, and the lookup tables.
#include "registry/managers/lookup_table_managers.h"
#include "registry/managers/pixel_format_managers.h"
#include "registry/managers/scan_mode_managers.h"
#include "registry/managers/sensor_managers.h"
#include "registry/managers/video_front_end_managers.h"
#include "registry/rows/unit_rows.h"

namespace {

// The digital models that have 2 lookup table chips of 16 bits. They must also belong to
// `withLookupTables`: a model in this set alone would match two entries for the number of chips,
// one with 0 and one with 2.
constexpr Models digitalWithLookupTables = Hesk | Jalvo | Mivra;

// The samples per line and their reference have separate codes, so a caller can tell which of the
// two was refused. On `Pudex`, 5000 is above the limit of 4096 for both, and gives `badSamples`
// for one and `badReference` for the other.
constexpr i32 badBits = GRABIX_ERROR_BAD_BITS_PER_PIXEL, badSamples = GRABIX_ERROR_BAD_SAMPLES_PER_LINE,
              badReference = GRABIX_ERROR_BAD_SAMPLES_PER_LINE_REFERENCE;

// Builds the bits per pixel of a third-generation grabber. Only the upper limit differs: 32 for
// two taps, and 64 for more.
auto thirdGenBits(u32 highest)
{
    // The range is wrapped in a second check that also receives a capability, so a number within
    // the range isn't sure to be accepted. Both checks get the same error code.
    return Simple(8u, ValidBitsPerPixelThirdGen(InRange(8u, highest, badBits), capability::bitsPerPixel, badBits));
}

// The number of the lookup table that a color passes through.
AttributeRegistryRecord componentNumber(AttributeName name, const char* displayName, u32 component)
{
    // With a single table, all colors pass through number 0. `Gorup` has 3 chips, so each color
    // keeps its own number: red 2, green 1 and blue 0. On the digital models a manager works out
    // the number from `component`. Models without lookup tables have no entry.
    return attribute(name, displayName, 8, always, never,
                     {on(monochromeAnalog, Simple(0u)), on(Gorup, Simple(component)),
                      on(digitalWithLookupTables, LUTComponentNumGroup1Digital(component))});
}

} // namespace

// The rows on chips and bits give 0 to the models without lookup tables, so a caller can ask any
// model. The gain and the number of table components exist only for `withLookupTables`.
AttributeRows lookupTableRows()
{
    // A list is used where the accepted bits per pixel have gaps: `Jalvo` takes 8 to 16, 24 and
    // 32, so 20 fails, while `Hesk` takes the whole range from 8 to 16. Table bits match the
    // widest pixel on `Relup` with 8 and on `group1Analog` with 10. Lines start at 780 samples,
    // and a reference of 2000 passes on `Pudex`, but not on the models with the 6431, which end at
    // 1024.
    return {
        attribute(ID(IMG_ATTR_BITS_PER_PIXEL_INTERNAL), "Bits Per Pixel Internal", 8, always, untilArmed,
                  {on(colorAnalog, Simple(32u, EqualToListElement({8, 32}, badBits))),
                   on(Relup, Simple(8u, EqualToListElement({8}, badBits))),
                   on(group1Analog, Simple(10u, EqualToListElement({8, 10}, badBits))),
                   on(Hesk, Simple(16u, InRange(8u, 16u, badBits))),
                   on(Jalvo, Simple(32u, EqualToListElement({8, 9, 10, 11, 12, 13, 14, 15, 16, 24, 32}, badBits))),
                   on(group1CameraLink, Simple(8u, EqualToListElement({8, 10, 12, 14, 16, 24, 32}, badBits))),
                   on(twoTapGrabbers, thirdGenBits(32)), on(multiTapGrabbers, thirdGenBits(64)),
                   on(Sorvik, SorvikBitsPerPixel())}),
        // Whether an image of interlaced video is a frame or a field.
        attribute(ID(IMG_ATTR_FRAME_FIELD_INTERNAL), "Frame Or Field Mode Internal", 8, always, untilArmed,
                  {on(analogGrabbers, FrameFieldInternal(frameMode)),
                   on(allModels & ~analogGrabbers, FrameFieldInternal(fieldMode))}),

        // ---- Lookup tables.
        attribute(ID(IMG_ATTR_NUM_LUT_CHIPS), "Number Of Lookup Table Chips", 8, always, never,
                  {on(allModels & ~withLookupTables, Simple(0u)), on(monochromeAnalog, Simple(1u)),
                   on(digitalWithLookupTables, Simple(2u)), on(Gorup, Simple(3u))}),
        attribute(ID(IMG_ATTR_NUM_LUT_BITS), "Number Of Lookup Table Bits", 8, always, never,
                  {on(allModels & ~withLookupTables, Simple(0u)), on(Relup | Gorup, Simple(8u)),
                   on(group1Analog, Simple(10u)), on(digitalWithLookupTables, Simple(16u))}),
        attribute(ID(IMG_ATTR_LUT_GAIN), "Lookup Table Gain", 8, always, never,
                  {on(Relup, LutGainRelup()), on(withLookupTables & ~Relup, Simple(1.0))}),
        attribute(ID(IMG_ATTR_NUM_LUT_COMPONENTS), "Number Of Lookup Table Components", 8, always, never,
                  {on(withLookupTables, NumLUTComponents())}),
        componentNumber(ID(IMG_ATTR_LUT_COMPONENT_NUM_RED), "Lookup Table Red Component Number", 2),
        componentNumber(ID(IMG_ATTR_LUT_COMPONENT_NUM_GREEN), "Lookup Table Green Component Number", 1),
        componentNumber(ID(IMG_ATTR_LUT_COMPONENT_NUM_BLUE), "Lookup Table Blue Component Number", 0),

        // ---- Samples of a line.
        attribute(ID(IMG_ATTR_SAMPLES_PER_LINE), "Samples Per Line", 8, always, stateOpen,
                  {on(colorAnalog, Simple(780u)), on(with6431, Simple(780u, MicrolinearSamplesPerLine())),
                   on(Pudex, Simple(780u, InRange(512u, 4096u, badSamples)))}),
        attribute(ID(IMG_ATTR_SAMPLES_PER_LINE_REF), "Samples Per Line Reference", 8, always, stateOpen,
                  {on(colorAnalog, Simple(780u)), on(with6431, Simple(780u, InRange(512u, 1024u, badReference))),
                   on(Pudex, Simple(780u, InRange(512u, 4096u, badReference)))}),
    };
}
