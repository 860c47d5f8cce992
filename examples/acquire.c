/* Shows three ways to acquire images: a setup that is started twice, a grab, and a ring whose images are read in place.

   Usage: acquire [INTERFACE] */
#include "check.h"

enum { wanted = 100 };
static int processed;

static int isWanted(void)
{
    return processed < wanted;
}

static void process(const void* image)
{
    (void)image; /* your own code */
    ++processed;
}

static void startOneSetupTwice(uint32_t session)
{
    void* ring[8] = {NULL};
    check(imgSessionSetROI(session, 0, 0, 240, 320), "Choosing the region"); /* 1. settings: top, left, height, width */
    check(imgRingSetup(session, 8, ring, 0, 0), "Setting up");               /* 2. setup */
    check(imgSessionStartAcquisition(session), "Starting");                  /* 3. start */
    check(imgSessionWaitBuffer(session, 99, 5000), "Waiting for image 99");  /* 4. images */
    check(imgSessionStopAcquisition(session), "Stopping");                   /* 5. stop */
    check(imgSessionStartAcquisition(session), "Starting again");            /* fills the same buffers */
    check(imgSessionStopAcquisition(session), "Stopping again");
}

static void grab(uint32_t session)
{
    void* image = NULL;                                      /* the library provides the buffer */
    check(imgGrabSetup(session, 1), "Starting the grab");    /* 1: start now */
    check(imgGrab(session, &image, 1), "Grabbing an image"); /* 1: wait for the next image */
    check(imgSessionStopAcquisition(session), "Stopping the grab");
}

static void processEveryImage(uint32_t session)
{
    enum { ringSize = 8, numberMask = 0x0FFFFFFF }; /* image numbers have 28 bits */
    void *ring[ringSize] = {NULL}, *image;
    uint32_t next = 0, number, overwritten = 0, notStored;
    check(imgRingSetup(session, ringSize, ring, 0, 1), "Starting the ring");
    while (isWanted()) {
        check(imgSessionExamineBuffer2(session, next, &number, &image), "Waiting for an image");
        process(image);
        check(imgSessionReleaseBuffer(session), "Releasing the buffer");
        overwritten += (number - next) & numberMask;
        next = (number + 1) & numberMask;
    }
    check(imgSessionStopAcquisition(session), "Stopping");
    check(imgGetAttribute(session, IMG_ATTR_LOST_FRAMES, &notStored), "Reading the lost frames");
    printf("Processed %d images. %u were overwritten, and %u not stored.\n", processed, overwritten, notStored);
}

int main(int argc, char** argv)
{
    uint32_t board, session;
    check(imgInterfaceOpen(argc > 1 ? argv[1] : "img0", &board), "Opening the interface");
    check(imgSessionOpen(board, &session), "Opening a session");
    check(imgSetAttribute2(session, IMG_ATTR_FRAMEWAIT_MSEC, 5000u), "Setting the time limit");
    startOneSetupTwice(session);
    grab(session);
    processEveryImage(session);
    check(imgClose(board, 1), "Closing the interface");
    return 0;
}
