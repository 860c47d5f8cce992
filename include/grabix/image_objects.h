/* Image objects, which the functions of graphical.h and the copies of grabix.h fill.

   These functions are those of liboptrasvc.so, which lies beside the library: link it too, with -loptrasvc or the
   target Grabix::optrasvc. Any thread may call them, and their statuses are those of status.h. */
#ifndef GRABIX_IMAGE_OBJECTS_H
#define GRABIX_IMAGE_OBJECTS_H

#include <stdint.h>

#include "grabix/graphical.h"

#ifdef __cplusplus
extern "C" {
#endif

/* Read it, and leave changes to the functions. Row y begins y * lineWidth pixels behind the first pixel. */
typedef struct OptraImage {
    uint32_t width;
    uint32_t height;
    uint32_t lineWidth;
    uint32_t type; /* as IMG_ATTR_IMAGE_TYPE; a pixel has 1 byte for 0, 2 for 1 and 7, 8 for 6, else 4 */
    uint32_t bitDepth;
    uint32_t reserved20;
    void* pixels;
    uint32_t border; /* pixels of room on every side */
    TslString* name;
    uint32_t reserved48[16];
} OptraImage;

/* A new image is empty; NULL without memory. It may be disposed of at any time but during a call that was given it. */
OptraImage* CreateImage(const char* name, uint32_t border);
void DisposeImage(OptraImage* image);

/* New pixels are zero. The same size and type keep the pixels; a marked image refuses any other. */
int32_t ResizeAndCastImage(OptraImage* image, uint32_t width, uint32_t height, uint32_t type);
int32_t GetImagePixel(OptraImage* image, uint32_t x, uint32_t y, void** pixel);

/* Marks pixels as in a driver's use and stores the mark, or with set 0 takes the stored one off. A mark is the address
   of the first pixel. Marks are counted, and the memory stays until the last is off, even when the image is disposed
   of. */
int32_t Gen_MarkExternalBuffer(const TslImage* image, int32_t set, uint64_t* mark);

#ifdef __cplusplus
}
#endif

#endif
