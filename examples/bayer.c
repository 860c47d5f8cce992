/* Takes an image from a camera with a Bayer filter, decodes it, and saves it in color as color.png.

   Usage: bayer [INTERFACE] */
#include "check.h"

int main(int argc, char** argv)
{
    void* image = NULL; /* the library provides the buffer */
    uint32_t board, session, rowPixels, height;
    check(imgInterfaceOpen(argc > 1 ? argv[1] : "img0", &board), "Opening the interface");
    check(imgSessionOpen(board, &session), "Opening a session");
    check(imgSetAttribute2(session, IMG_ATTR_FRAMEWAIT_MSEC, 5000u), "Setting the time limit");
    check(imgSnap(session, &image), "Taking an image");
    check(imgGetAttribute(session, IMG_ATTR_ROWPIXELS, &rowPixels), "Reading the pixels of a row");
    check(imgGetAttribute(session, IMG_ATTR_ROI_HEIGHT, &height), "Reading the height");

    static uint32_t red[256], green[256], blue[256]; /* for samples of 8 bits */
    void* color = NULL;
    check(imgCreateBuffer(session, GRABIX_SYSTEM_MEMORY, rowPixels * height * 4, &color), "Creating a buffer");
    check(imgCalculateBayerColorLUT(1.0, 1.0, 1.0, red, green, blue, 8), "Making the tables");
    check(imgBayerColorDecode(color, image, height, rowPixels, rowPixels, rowPixels, red, green, blue,
                              GRABIX_BAYER_RGGB, 8, 0),
          "Decoding");

    check(imgSetAttribute2(session, IMG_ATTR_COLOR_IMAGE_REP, 0u), "Choosing color");
    check(imgSessionSaveBufferEx(session, color, "color.png"), "Saving the image");
    check(imgSetAttribute2(session, IMG_ATTR_COLOR_IMAGE_REP, 17u), "Choosing the camera's format");

    check(imgClose(board, 1), "Closing the interface"); /* also frees both buffers */
    return 0;
}
