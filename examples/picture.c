/* Takes a picture from img0, and saves it as picture.png. */
#include <stdio.h>
#include <stdlib.h>

#include "grabix/grabix.h"

static void check(int32_t status, const char* step)
{
    char text[255];
    if (status >= 0) return; /* a positive status is only a warning */
    imgShowError(status, text);
    fprintf(stderr, "%s: %s (0x%08X)\n", step, text, (unsigned)status);
    exit(1);
}

int main(void)
{
    uint32_t board, session;
    void* image = NULL; /* the library provides the buffer */

    check(imgInterfaceOpen("img0", &board), "Opening img0");
    check(imgSessionOpen(board, &session), "Opening a session");
    check(imgSetAttribute2(session, IMG_ATTR_FRAMEWAIT_MSEC, 5000u), "Setting the time limit");
    check(imgSnap(session, &image), "Taking an image");
    check(imgSessionSaveBufferEx(session, image, "picture.png"), "Saving the image");
    check(imgClose(board, 1), "Closing img0"); /* also frees the buffer */
    return 0;
}
