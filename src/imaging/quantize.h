// A color image in 256 colors.
#pragma once

#include <span>

#include "platform/types.h"

// Pixels and palette are 0x00RRGGBB, of which the upper five bits of each color count. The palette has the most
// frequent colors, the most frequent first, and any other color becomes the nearest of them. The indices have no gaps.
void quantize(const u32* pixels, u32 width, u32 height, u32 rowPixels, std::span<u32, 256> palette, u8* indices);
