// Calculates color images from the mosaic that a color sensor delivers, and reduces images to 256 colors. These
// functions don't need a board.
#include "api/export_frame.h"
#include "grabix/graphical.h"
#include "grabix/images.h"
#include "imaging/bayer.h"
#include "imaging/quantize.h"

namespace {

constexpr u32 mostBits = 16;

bool isValidGain(double gain)
{
    return gain >= 0 && gain <= 3.999; // false for NaN
}

} // namespace

EXPORT int32_t imgCalculateBayerColorLUT(double redGain, double greenGain, double blueGain, uint32_t* redTable,
                                         uint32_t* greenTable, uint32_t* blueTable, uint32_t bits)
{
    if (!isValidGain(redGain)) return GRABIX_ERROR_BAD_RED_GAIN;
    if (!isValidGain(greenGain)) return GRABIX_ERROR_BAD_GREEN_GAIN;
    if (!isValidGain(blueGain)) return GRABIX_ERROR_BAD_BLUE_GAIN;
    if (!redTable || !greenTable || !blueTable) return GRABIX_ERROR_NULL_POINTER;
    if (bits > mostBits) return GRABIX_ERROR_BAD_BITS_PER_COMPONENT;
    fillBayerTable(redTable, ColorByte::red, redGain, bits);
    fillBayerTable(greenTable, ColorByte::green, greenGain, bits);
    fillBayerTable(blueTable, ColorByte::blue, blueGain, bits);
    return 0;
}

EXPORT int32_t imgBayerColorDecode(void* destination, const void* source, uint32_t rows, uint32_t columns,
                                   uint32_t destinationRowPixels, uint32_t sourceRowPixels, const uint32_t* redTable,
                                   const uint32_t* greenTable, const uint32_t* blueTable, uint8_t pattern,
                                   uint32_t bits, uint32_t)
{
    if (!destination || !source || !redTable || !greenTable || !blueTable) return GRABIX_ERROR_NULL_POINTER;
    if (rows == 0 || columns == 0) return GRABIX_ERROR_EMPTY_BUFFER;
    if (pattern > GRABIX_BAYER_RGGB) return GRABIX_ERROR_BAD_BAYER_PATTERN;
    if (bits > mostBits) return GRABIX_ERROR_BAD_BITS_PER_COMPONENT;
    const BayerJob job = {
        rows, columns, sourceRowPixels, destinationRowPixels, BayerPattern{pattern}, {redTable, greenTable, blueTable}};
    if (bits <= 8)
        bayerDecode8Bit(static_cast<u32*>(destination), static_cast<const u8*>(source), job);
    else
        bayerDecode16Bit(static_cast<u32*>(destination), static_cast<const u16*>(source), job);
    return 0;
}

EXPORT int32_t imgQuantize_Tsl(const uint32_t* pixels, uint32_t width, uint32_t height, uint32_t rowPixels,
                               uint32_t palette[256], uint8_t* indices)
{
    if (!pixels || !palette || !indices) return GRABIX_ERROR_NULL_POINTER;
    return catchExceptions([&] {
        quantize(pixels, width, height, rowPixels, std::span<u32, 256>(palette, 256), indices);
        return 0;
    });
}
