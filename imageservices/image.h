// An image object as far as other libraries may look into it. They change it only through the library's functions.
#pragma once

#include "platform/types.h"

enum ImageType : u32 {
    unsigned8Bit = 0,
    signed16Bit = 1,
    color32Bit = 4,
    hsl32Bit = 5,
    color64Bit = 6,
    unsigned16Bit = 7,
};

// How pixels lie in a buffer that becomes a file.
enum BufferKind : u32 { rgbBuffer = 0, packedColorBuffer = 4, greyBuffer = 17 };

struct OptraImage {
    u32 width;
    u32 height;
    u32 lineWidth; // pixels from the start of a row to the start of the next
    u32 type;
    u32 bitDepth;
    u32 reserved20;
    void* pixels;
    u32 border;
    u32 reserved36[19];
};
static_assert(sizeof(OptraImage) == 112);
