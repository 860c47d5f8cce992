/* Functions for the graphical environment and for .NET, beside those of grabix.h with the same names. */
#ifndef GRABIX_GRAPHICAL_H
#define GRABIX_GRAPHICAL_H

#include <stdint.h>

#ifdef __cplusplus
extern "C" {
#endif

/* ---- The graphical environment ------------------------------------------------------------------------------------

   A truth value is one byte. */
int32_t imgGetAttribute_Tsl(uint32_t id, uint32_t attribute, uint8_t* value);
int32_t imgSetAttribute_Tsl(uint32_t id, uint32_t attribute, const uint8_t* value);
int32_t imgSessionSetROI_Tsl(uint32_t session, uint32_t top, uint32_t left, uint32_t height, uint32_t width);

/* An image of pixels 0x00RRGGBB in its 256 most frequent colors, of five bits each for red, green and blue; any other
   color becomes the nearest of them. There are width times height indices into the palette. */
int32_t imgQuantize_Tsl(const uint32_t* pixels, uint32_t width, uint32_t height, uint32_t rowPixels,
                        uint32_t palette[256], uint8_t* indices);

/* ---- .NET ---------------------------------------------------------------------------------------------------------

   A setup takes a list of the caller's with an element for each buffer, or 0. */
int32_t imgRingSetup_dotNET(uint32_t session, uint32_t count, void* buffers[], uint32_t skipCount, uint32_t startNow,
                            uint32_t bufferList);
int32_t imgSequenceSetup_dotNET(uint32_t session, uint32_t count, void* buffers[], const uint32_t skipCounts[],
                                uint32_t startNow, uint32_t asynchronous, uint32_t bufferList);
int32_t imgExtractBuffer_dotNET(uint32_t session, uint32_t number, uint32_t unused, uint32_t* actualNumber,
                                uint32_t* index);

#ifdef __cplusplus
}
#endif

#endif
