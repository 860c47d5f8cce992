// Reduces a color image to 256 colors.
#pragma once

#include <span>

#include "platform/types.h"

// Pixels and palette have the form 0x00RRGGBB, but only the upper five bits of each color are used. The palette gets
// the most frequent colors, in descending order of their frequency. Each other color is replaced by the nearest one in
// the palette. `indices` receives an index for each pixel, without gaps between the rows.
void quantize(const u32* pixels, u32 width, u32 height, u32 rowPixels, std::span<u32, 256> palette, u8* indices);
