/* Acquires images for two seconds, and processes them in a callback.

   Usage: callback [INTERFACE] */
#include <semaphore.h>
#include <unistd.h>

#include "check.h"

static void process(const void* image)
{
    (void)image; /* your own code */
}

static uint32_t next; /* the number of the next image, beginning with 0 */
static sem_t ended;   /* initialize it with sem_init(&ended, 0, 0) */
static uint32_t onImage(uint32_t session, int32_t status, uint32_t type, uint32_t signal, void* userData)
{
    uint32_t last, number;
    void* image;
    while (imgGetAttribute(session, IMG_ATTR_LAST_VALID_FRAME, &last) == 0 && next != ((last + 1) & 0x0FFFFFFF) &&
           imgSessionExamineBuffer2(session, next, &number, &image) >= 0) {
        process(image);
        imgSessionReleaseBuffer(session);
        next = (number + 1) & 0x0FFFFFFF;
    }
    if (status >= 0) return 1; /* call again after the next image */
    sem_post(&ended);          /* the acquisition has ended, and this is the last call */
    return 0;
}

int main(int argc, char** argv)
{
    void* ring[8] = {NULL}; /* the library provides the buffers */
    uint32_t board, session;
    check(imgInterfaceOpen(argc > 1 ? argv[1] : "img0", &board), "Opening the interface");
    check(imgSessionOpen(board, &session), "Opening a session");
    check(imgSetAttribute2(session, IMG_ATTR_FRAMEWAIT_MSEC, 5000u), "Setting the time limit");

    sem_init(&ended, 0, 0);
    check(imgRingSetup(session, 8, ring, 0, 0), "Setting up the ring");
    check(imgSessionWaitSignalAsync2(session, GRABIX_SIGNAL_STATUS, GRABIX_BUFFER_DONE, GRABIX_ACTIVE_HIGH, onImage,
                                     NULL),
          "Requesting callbacks");
    check(imgSessionStartAcquisition(session), "Starting the ring");
    sleep(2);
    check(imgSessionStopAcquisition(session), "Stopping");
    sem_wait(&ended); /* the remaining images have been processed */
    check(imgClose(board, 1), "Closing the interface");
    printf("Processed %u images.\n", next);
    return 0;
}
