// An image object as far as other libraries may look into it. They change it only through the library's functions.
#pragma once

#include "platform/types.h"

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
