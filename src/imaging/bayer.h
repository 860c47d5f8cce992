// Color from a sensor whose pixels each see one color, by interpolating between neighbors.
#pragma once

#include "platform/types.h"

// Each entry holds its color in the right byte of a pixel. 256 entries for up to 8 bits, else 65536.
struct BayerTables {
    const u32 *red, *green, *blue;
};

enum class ColorByte : u32 { blue = 0, green = 8, red = 16 }; // as a shift

// The gain is at least 0 and below 4, the bits are 16 at most.
void fillBayerTable(u32* table, ColorByte color, double gain, u32 bits);

// By the first row of the mosaic, then the second.
enum class BayerPattern : u8 { gbrg = 0, grbg = 1, bggr = 2, rggb = 3 };

struct BayerJob {
    u32 rows, columns; // at least 1
    u32 sourceRowPixels, destinationRowPixels;
    BayerPattern pattern;
    BayerTables tables;
};

// Source and destination don't overlap. Nothing is read or written but the pixels of the image.
void bayerDecode8Bit(u32* destination, const u8* source, const BayerJob& job);
void bayerDecode16Bit(u32* destination, const u16* source, const BayerJob& job);
