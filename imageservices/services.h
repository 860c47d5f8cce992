// The functions that others look up by name. All return a status, and 0 for success, unless a comment says otherwise.
// Those for applications are described in grabix/image_objects.h.
#pragma once

#include "grabix/graphical.h"
#include "imageservices/image.h"

#define SERVICE extern "C" __attribute__((visibility("default")))

// ---- Image objects ------------------------------------------------------------------------------------------------

SERVICE OptraImage* CreateImage(const char* name, u32 border);
SERVICE void DisposeImage(OptraImage* image); // waits while it is locked
SERVICE i32 IsImage(const void* image);       // 1 or 0, for any pointer

// While an image is locked its pixels stay where they are. The lock isn't re-entrant.
SERVICE i32 LockImage(OptraImage* const* images, const i32* locks, i32 count);
SERVICE i32 UnlockImage(OptraImage* const* images, const i32* locks, i32 count);

SERVICE i32 ResizeAndCastImage(OptraImage* image, u32 width, u32 height, u32 type);
SERVICE i32 SetBitDepth(OptraImage* image, u32 bits);
SERVICE i32 GetImagePixel(OptraImage* image, u32 x, u32 y, void** pixel);

// ---- Pixels that a driver uses ------------------------------------------------------------------------------------

SERVICE i32 Gen_MarkExternalBuffer(const TslImage* image, i32 set, u64* mark);

// Resizes and marks, also an image that the caller has locked. The border stays as it is, and all memory suits the
// simulated boards, so those arguments aren't looked at.
SERVICE i32 Gen_ReconstructImageAndMarkAsExternal2(const TslImage* image, u32 type, u32 width, u32 height, i32 border,
                                                   u32 unused, u32 bitDepth, u32 externalMemory, void** pixels,
                                                   u32* lineWidth);
SERVICE i32 Gen_ReconstructImageAndMarkAsExternal2Jor(OptraImage* image, u32 type, u32 width, u32 height, i32 border,
                                                      u32 unused, u32 bitDepth, u32 externalMemory, void** pixels,
                                                      u32* lineWidth);

// ---- Images as the graphical environment passes them --------------------------------------------------------------

SERVICE i32 Tsl_TslDTToGRImage(const TslImage* value, OptraImage** image);
SERVICE i32 Tsl_ImageToTslDT(const TslImage* image, TslImage* value); // its name handle lives as long as the image

// These services need nothing of the run time, and so don't keep what they are told of it.
SERVICE void SetOptraSvcTslRTModule(void* module);
SERVICE void SetOptraSvcTslRTTLSIndex(u32 index);

// ---- Image files --------------------------------------------------------------------------------------------------

// The kind is a BufferKind. Pixels of all but the grey one are blue, green and red, with a fourth byte when they have
// 32 bits.
SERVICE i32 Gen_SaveBuffer(const char* fileName, const void* pixels, u32 bits, u32 kind, u32 rowPixels, u32 height);
