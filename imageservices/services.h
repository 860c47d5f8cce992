// The functions that others look up by name. All return a status, and 0 for success, unless a comment says otherwise.
#pragma once

#include "imageservices/image.h"

#define SERVICE extern "C" __attribute__((visibility("default")))

// ---- Image objects ------------------------------------------------------------------------------------------------

SERVICE OptraImage* CreateImage(); // empty
SERVICE void DisposeImage(OptraImage* image);
SERVICE i32 IsImage(const void* image); // 1 or 0, for any pointer

// While an image is locked its pixels stay where they are.
SERVICE i32 LockImage(OptraImage* const* images, const i32* locks, i32 count);
SERVICE i32 UnlockImage(OptraImage* const* images, const i32* locks, i32 count);

SERVICE i32 ResizeAndCastImage(OptraImage* image, u32 width, u32 height, u32 type);
SERVICE i32 SetBitDepth(OptraImage* image, u32 bits);
SERVICE i32 GetImagePixel(OptraImage* image, u32 x, u32 y, void** pixel);

// ---- Image files --------------------------------------------------------------------------------------------------

// The kind is a BufferKind. Pixels of all but the grey one are blue, green and red, with a fourth byte when they have
// 32 bits.
SERVICE i32 Gen_SaveBuffer(const char* fileName, const void* pixels, u32 bits, u32 kind, u32 rowPixels, u32 height);
