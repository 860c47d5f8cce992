// Decodes the images of sensors with a Bayer filter, where each pixel measures only one color. The other two colors are
// interpolated from the neighbors.
#pragma once

#include "platform/types.h"

// Each table converts a sample to one color of a pixel, which is already in the right byte. The tables have 256 entries
// for samples of up to 8 bits, and otherwise 65536.
struct BayerTables {
    const u32 *red, *green, *blue;
};

enum class ColorByte : u32 { blue = 0, green = 8, red = 16 }; // the position of the color's lowest bit in a pixel

// `gain` must be at least 0 and less than 4. `bits` is the number of bits in a sample: at most 16, and 0 means 8.
void fillBayerTable(u32* table, ColorByte color, double gain, u32 bits);

// The letters are the first two colors in the first row, and then those in the second row.
enum class BayerPattern : u8 { gbrg = 0, grbg = 1, bggr = 2, rggb = 3 };

struct BayerJob {
    u32 rows, columns;                         // at least 1
    u32 sourceRowPixels, destinationRowPixels; // from the beginning of a row to the next one
    BayerPattern pattern;
    BayerTables tables;
};

// Source and destination must not overlap. If their rows are longer than `columns`, the rest of each row is neither
// read nor written.
void bayerDecode8Bit(u32* destination, const u8* source, const BayerJob& job);
void bayerDecode16Bit(u32* destination, const u16* source, const BayerJob& job);
