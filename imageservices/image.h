// Constants for image objects. libgrabix.so uses them too. It can read the members of an OptraImage, but only the
// functions in services.h may change them.
#pragma once

#include <cstddef>

#include "grabix/image_objects.h"
#include "platform/types.h"

enum ImageType : u32 {
    unsigned8Bit = 0,
    signed16Bit = 1,
    color32Bit = 4,
    hsl32Bit = 5,
    color64Bit = 6,
    unsigned16Bit = 7,
};

constexpr u32 pixelSizeOf(u32 type)
{
    switch (type) {
    case unsigned8Bit: return 1;
    case signed16Bit:
    case unsigned16Bit: return 2;
    case color64Bit: return 8;
    default: return 4;
    }
}

// The format of the pixels that Gen_SaveBuffer() gets.
enum BufferKind : u32 { rgbBuffer = 0, packedColorBuffer = 4, grayBuffer = 17 };

static_assert(sizeof(OptraImage) == 112 && offsetof(OptraImage, border) == 32);

// What kind of memory a board needs for the pixels of an image. The values are bits.
enum ExternalMemory : u32 { memoryBelow4GB = 1, contiguousMemory = 2 };
