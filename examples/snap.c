/* Takes one image from the first board and saves it.

   Every function returns a status. 0 is success; imgShowError puts any other into words. */
#include <stdio.h>
#include <stdlib.h>

#include "grabix/grabix.h"

static void check(int32_t status, const char* step)
{
    char text[255];
    if (status == 0) return;
    imgShowError(status, text);
    fprintf(stderr, "%s: %s (0x%08X)\n", step, text, (unsigned)status);
    exit(1);
}

int main(int argc, char** argv)
{
    const char* interfaceName = argc > 1 ? argv[1] : "boardIndex:0";
    const char* fileName = argc > 2 ? argv[2] : "snap.png";
    uint32_t interfaceId, session, width, height;
    void* image = NULL; /* the library provides the buffer */

    check(imgInterfaceOpen(interfaceName, &interfaceId), "Opening the board");
    check(imgSessionOpen(interfaceId, &session), "Opening a session");
    check(imgGetAttribute(session, IMG_ATTR_ROI_WIDTH, &width), "Reading the width");
    check(imgGetAttribute(session, IMG_ATTR_ROI_HEIGHT, &height), "Reading the height");

    check(imgSnap(session, &image), "Taking an image");
    check(imgSessionSaveBufferEx(session, image, fileName), "Saving the image");

    check(imgClose(session, 1), "Closing the session");
    check(imgClose(interfaceId, 1), "Closing the board"); /* frees the image's buffer too */
    printf("Took an image of %u x %u pixels from %s and saved it as %s.\n", width, height, interfaceName, fileName);
    return 0;
}
