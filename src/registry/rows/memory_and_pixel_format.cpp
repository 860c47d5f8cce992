// The basic settings of a unit: its onboard memory, its video input and data lines, how the camera scans, the analog
// front end, the type of the lookup table, and the size of a pixel.
#include "registry/managers/acquisition_status_managers.h"
#include "registry/managers/analog_range_managers.h"
#include "registry/managers/analog_reference_managers.h"
#include "registry/managers/lookup_table_managers.h"
#include "registry/managers/pixel_format_managers.h"
#include "registry/managers/scan_mode_managers.h"
#include "registry/managers/video_front_end_managers.h"
#include "registry/rows/unit_rows.h"

namespace {

// Shared by the checks of the table type on second-generation, third-generation and `Sorvik`
// units.
constexpr i32 badLUT = GRABIX_ERROR_BAD_LUT_TYPE;

// Builds the table type of a third-generation grabber. `types` holds the accepted tables and must
// contain `normalTable`, the start value. It is taken by value, so a row can pass a list in
// braces.
auto thirdGenLUT(std::vector<u32> types)
{
    // The cast makes the attribute a u32, like the elements of the list. The two checks are
    // combined: a type has to be in the list and also pass ValidLUTTypeThirdGen. `types` is moved,
    // so it can't be used after this statement.
    return Simple(u32(normalTable),
                  MultiValidator(ValidLUTTypeThirdGen(), EqualToListElement(std::move(types), badLUT)));
}

} // namespace

// Most rows that cover all models do so with a set and its complement, such as `withOnboardMemory`
// and `~withOnboardMemory`, so that a model gets exactly one entry. A new model then falls into
// one of the two without a change here.
AttributeRows memoryAndPixelFormatRows()
{
    // Bits per pixel has no value of its own. It redirects to IMG_ATTR_BITS_PER_PIXEL_INTERNAL in
    // lookupTableRows, where the start values and checks are. Models without channels to choose
    // from accept only channel 0, and fail otherwise with GRABIX_ERROR_INVALID_CHANNEL. For the
    // table type, `Lobet` is taken out of `thirdGenGrabbers`, because it alone among them also
    // accepts `inverseTable`; without `~Lobet` it would match two entries. `Tavik` has no lookup
    // tables, and accepts just `normalTable`.
    return {
        // ---- Memory and input.
        attribute(ID(IMG_ATTR_HASRAM), "Has Onboard Memory", 1, always, stateOpen,
                  {on(withOnboardMemory, Simple(true)), on(allModels & ~withOnboardMemory, Simple(false))}),
        attribute(ID(IMG_ATTR_RAMSIZE), "Onboard Memory Size", 1, always, stateOpen,
                  {on(withOnboardMemory, OnboardMemorySize()), on(allModels & ~withOnboardMemory, Simple(0u))}),
        attribute(ID(IMG_ATTR_MEM_LOCKED), "Memory Locked", 4, always, never, {on(allModels, MemLocked())}),
        attribute(ID(IMG_ATTR_CHANNEL), "Channel", 1, always, untilArmed,
                  {on(group1Analog, Channel()), on(allModels & ~group1Analog, only(0u, GRABIX_ERROR_INVALID_CHANNEL))}),
        attribute(ID(IMG_ATTR_DATALINES), "Dataline Mapping", 2, always, untilArmed,
                  {on(parallelDigital, LineMap16BitChips()), on(allModels & ~parallelDigital, FixedLineMap())}),

        // ---- How the camera scans.
        attribute(ID(IMG_ATTR_FRAME_FIELD_USER_ONLY), "Frame Or Field Mode", 1, always, untilArmed,
                  {on(allModels, FrameFieldUserOnly())}),
        attribute(ID(IMG_ATTR_LINESCAN), "Linescan Camera", 1, always, stateOpen,
                  {on(frameGrabbers, Linescan(false)), on(Sorvik, only(false, GRABIX_ERROR_LINESCAN_NOT_FOR_TAPS))}),

        // ---- Analog front end.
        attribute(ID(IMG_ATTR_GAIN), "Analog ADC Gain", 4, always, always,
                  {on(Relup, GainCodeRelup(1)), on(group1Analog, GainGroup1Analog())}),
        attribute(ID(IMG_ATTR_GAIN_VOLTAGE), "ADC Voltage Range", 2, always, never,
                  {on(Relup, GainVoltageRelup()), on(group1Analog, GainVoltageGroup1Analog())}),
        attribute(ID(IMG_ATTR_WHITE_REF), "White Reference Voltage", 2, always, always,
                  {on(Relup, WhiteReferenceCodeRelup(55))}),
        attribute(ID(IMG_ATTR_BLACK_REF), "Black Reference Voltage", 2, always, always,
                  {on(Relup, BlackReferenceCodeRelup(0))}),
        attribute(ID(IMG_ATTR_CHROMA_FILTER), "Chrominance Filter", 1, always, untilArmed,
                  {on(group1Analog, Simple(0u, InRange(0u, 2u, GRABIX_ERROR_BAD_CHROMA_FILTER)))}),

        // ---- Pixels.
        attribute(ID(IMG_ATTR_LUT), "Lookup Table Type", 1, always, untilArmed,
                  {on(Tavik, LUTType(EqualTo(u32(normalTable), badLUT))),
                   on(withLookupTables, LUTType(InRange(u32(normalTable), u32(userTable), badLUT))),
                   on(Kimro, Simple(0u, EqualToListElement({normalTable, binaryTable, inverseBinaryTable}, badLUT))),
                   on(Lobet, thirdGenLUT({normalTable, inverseTable, binaryTable, inverseBinaryTable})),
                   on(thirdGenGrabbers & ~Lobet, thirdGenLUT({normalTable, binaryTable, inverseBinaryTable})),
                   on(Sorvik, Simple(0u, EqualToListElement(
                                             {normalTable, inverseTable, binaryTable, inverseBinaryTable}, badLUT)))}),
        attribute(ID(IMG_ATTR_BITSPERPIXEL), "Bits Per Pixel", 1, always, stateOpen,
                  {on(allModels, Redirect<u32>(IMG_ATTR_BITS_PER_PIXEL_INTERNAL))}),
        attribute(ID(IMG_ATTR_BYTESPERPIXEL), "Bytes Per Pixel", 1, always, never, {on(allModels, BytesPerPixel())}),
    };
}
