/* Saves the settings of an interface, changes some of them, and restores the old ones.

   Usage: settings [INTERFACE] */
#include "check.h"
#include "grabix/tools.h"

static void printSettings(uint32_t session, const char* when)
{
    uint32_t width, height, timeLimit;
    check(imgGetAttribute(session, IMG_ATTR_ROI_WIDTH, &width), "Reading the width");
    check(imgGetAttribute(session, IMG_ATTR_ROI_HEIGHT, &height), "Reading the height");
    check(imgGetAttribute(session, IMG_ATTR_FRAMEWAIT_MSEC, &timeLimit), "Reading the time limit");
    printf("%s: %u x %u pixels, %u ms\n", when, width, height, timeLimit);
}

int main(int argc, char** argv)
{
    uint32_t board, session;
    check(imgInterfaceOpen(argc > 1 ? argv[1] : "img0", &board), "Opening the interface");
    check(imgSessionOpen(board, &session), "Opening a session");
    check(imgSessionSetROI(session, 0, 0, 240, 320), "Choosing the region");
    check(imgSetAttribute2(session, IMG_ATTR_FRAMEWAIT_MSEC, 5000u), "Setting the time limit");
    printSettings(session, "Saved");

    char* text;
    check(imgStoreCameraConfigToString(session, &text), "Saving the settings of the camera");
    check(grabixuWriteAttributes(session, "attributes.txt"), "Saving the attributes");

    check(imgSessionSetROI(session, 0, 0, 120, 160), "Choosing another region");
    check(imgSetAttribute2(session, IMG_ATTR_FRAMEWAIT_MSEC, 1000u), "Setting another time limit");
    printSettings(session, "Changed");

    check(grabixuChangeExecutionState(session, GRABIX_STATE_OPEN), "Discarding the setup");
    check(imgLoadCameraConfigFromString(session, text), "Restoring the settings of the camera");
    check(grabixuReadAttributes(session, "attributes.txt"), "Restoring the attributes");
    check(grabixuChangeExecutionState(session, GRABIX_STATE_CAMERA_INITIALIZED), "Initializing the camera");
    check(imgDisposeBuffer(text), "Freeing the text");
    printSettings(session, "Restored");

    remove("attributes.txt");
    check(imgClose(board, 1), "Closing the interface");
    return 0;
}
