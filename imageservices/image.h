// An image object as far as other libraries may look into it. They change it only through the library's functions.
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

// How pixels lie in a buffer that becomes a file.
enum BufferKind : u32 { rgbBuffer = 0, packedColorBuffer = 4, greyBuffer = 17 };

static_assert(sizeof(OptraImage) == 112 && offsetof(OptraImage, border) == 32);

// What a board asks of an image's memory.
enum ExternalMemory : u32 { memoryBelow4GB = 1, contiguousMemory = 2 };
