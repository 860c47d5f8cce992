/* Takes a sequence of images, each at a pulse that the board makes itself, with an exposure that the camera is told
   over its serial line.

   Usage: triggered PATH/triggered.qcf [INTERFACE]

   The camera file is written for a Rusel, which img0 is. It knows the camera's commands, so the program only says
   "Exposure". */
#include <stdio.h>
#include <stdlib.h>

#include "grabix/grabix.h"

enum { frames = 5, line = 0, frameTimeLimit = 5000 };

static void check(int32_t status, const char* step)
{
    char text[255];
    if (status == 0) return;
    imgShowError(status, text);
    fprintf(stderr, "%s: %s (0x%08X)\n", step, text, (unsigned)status);
    exit(1);
}

/* Twenty times a second the line is high for a millisecond. */
static uint32_t createPulseTrain(void)
{
    uint32_t delay, width, timebase, pulse;
    check(imgPulseRate(0.049, 0.001, &delay, &width, &timebase), "Counting ticks");
    check(imgPulseCreate2(timebase, delay, width, GRABIX_SIGNAL_STATUS, GRABIX_AT_ONCE, GRABIX_ACTIVE_HIGH,
                          GRABIX_SIGNAL_EXTERNAL, line, GRABIX_ACTIVE_HIGH, GRABIX_PULSE_TRAIN, &pulse),
          "Creating the pulse");
    return pulse;
}

int main(int argc, char** argv)
{
    void* images[frames] = {NULL}; /* the library provides the buffers */
    const uint32_t skipCounts[frames] = {0};
    uint32_t interfaceId, session;
    double exposure;

    if (argc < 2) {
        fprintf(stderr, "Usage: triggered PATH/triggered.qcf [INTERFACE]    (a port of a Rusel; img0 if left out)\n");
        return 1;
    }
    check(imgInterfaceOpen(argc > 2 ? argv[2] : "img0", &interfaceId), "Opening the board");
    check(imgSessionOpen(interfaceId, &session), "Opening a session");
    check(imgChangeCameraFile(session, argv[1]), "Loading the camera file");
    check(imgSetCameraAttributeNumeric(session, "Exposure", 2.5), "Setting the exposure");
    check(imgGetCameraAttributeNumeric(session, "Exposure", &exposure), "Reading the exposure");

    /* The setup sends the camera its commands. Then each buffer waits for the line. */
    check(imgSessionTriggerConfigure2(session, GRABIX_SIGNAL_EXTERNAL, line, GRABIX_ACTIVE_HIGH, frameTimeLimit,
                                      GRABIX_TRIGGER_BUFFER),
          "Configuring the trigger");
    check(imgSequenceSetup(session, frames, images, skipCounts, 1, 1), "Starting the sequence");

    const uint32_t pulse = createPulseTrain();
    check(imgPulseStart(pulse, session), "Starting the pulse");
    check(imgSessionWaitBuffer(session, frames - 1, frameTimeLimit), "Waiting for the images");
    check(imgPulseDispose(pulse), "Ending the pulse");

    for (int i = 0; i < frames; ++i) {
        char name[32];
        snprintf(name, sizeof name, "triggered%d.png", i);
        check(imgSessionSaveBufferEx(session, images[i], name), "Saving an image");
    }
    check(imgClose(interfaceId, 1), "Closing the board");
    printf("Took %d images of %.2f ms each and saved them as triggered0.png and so on.\n", frames, exposure);
    return 0;
}
