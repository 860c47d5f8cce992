/* What to do with an image: draw it into a window, and get the colors out of a Bayer mosaic. None of this needs a
   board, and any number of threads may do it at once. */
#ifndef GRABIX_IMAGES_H
#define GRABIX_IMAGES_H

#include <stdint.h>

#ifdef __cplusplus
extern "C" {
#endif

/* ---- Drawing ------------------------------------------------------------------------------------------------------

   A window is the id of an X11 window on the server that DISPLAY names, cast to a pointer; a drawable is that of a
   window or a pixmap. It must have reached the server (call XSync after making it), and have a depth of 24 or 32. The
   image is there when the function returns; after an expose event draw it again.

   The buffer's rows are left + width pixels long, without padding. Of the rows from top on, the last width pixels are
   drawn unscaled with their top left corner at x, y, as far as they fit.

   Without libxcb, without a server and for an unknown id the status is GRABIX_ERROR_BAD_WINDOW_HANDLE. */
enum {
    GRABIX_PLOT_GREY = 0,     /* one byte a pixel; 8, 16, 32 and 64 mean the same */
    GRABIX_PLOT_COLOR_24 = 2, /* the bytes blue, green and red */
    GRABIX_PLOT_COLOR_32 = 4, /* and a fourth that doesn't count */
    GRABIX_PLOT_BOTTOM_UP = 1 /* added to one of them: the last row is uppermost */
};
int32_t imgPlot2(void* window, const void* buffer, uint32_t left, uint32_t top, uint32_t width, uint32_t height,
                 int32_t x, int32_t y, uint32_t flags);
int32_t imgPlotDC2(void* drawable, const void* buffer, uint32_t left, uint32_t top, uint32_t width, uint32_t height,
                   int32_t x, int32_t y, uint32_t flags);

/* ---- Bayer mosaics ------------------------------------------------------------------------------------------------

   A sample of up to 8 bits is a uint8_t, and each table then has 256 entries. One of up to 16 bits is a uint16_t, and
   each table has 65536. */

/* Fills the tables so that pixels come out as 0x00RRGGBB. The gains go from 0 to 3.999. */
int32_t imgCalculateBayerColorLUT(double redGain, double greenGain, double blueGain, uint32_t* redTable,
                                  uint32_t* greenTable, uint32_t* blueTable, uint32_t bits);

/* The colors of the first two samples of the first row, then of the second. */
enum { GRABIX_BAYER_GBRG = 0, GRABIX_BAYER_GRBG = 1, GRABIX_BAYER_BGGR = 2, GRABIX_BAYER_RGGB = 3 };

/* The colors that a pixel lacks are the means of its neighbors that have them. It becomes a uint32_t: the entries for
   its three colors, combined with OR. Tables of your own, with a gamma for instance, take longer at 8 bits than those
   of imgCalculateBayerColorLUT. Source and destination must not overlap. */
int32_t imgBayerColorDecode(void* destination, const void* source, uint32_t rows, uint32_t columns,
                            uint32_t destinationRowPixels, uint32_t sourceRowPixels, const uint32_t* redTable,
                            const uint32_t* greenTable, const uint32_t* blueTable, uint8_t pattern, uint32_t bits,
                            uint32_t unused);

#ifdef __cplusplus
}
#endif

#endif
