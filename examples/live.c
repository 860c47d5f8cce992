/* Shows a camera's images in a window, until a key is pressed, the window is closed or the program is interrupted.

   Usage: live [INTERFACE [FRAMES]]

   The board fills a ring of buffers by itself. The program looks at each in its turn, and the board leaves that one
   alone meanwhile. */
#include <X11/Xlib.h>
#include <signal.h>
#include <stdio.h>
#include <stdlib.h>

#include "grabix/grabix.h"

enum { ringSize = 8, numberMask = 0x0FFFFFFF };

static volatile sig_atomic_t interrupted;

static void interrupt(int signal)
{
    interrupted = signal;
}

static void check(int32_t status, const char* step)
{
    char text[255];
    if (status == 0) return;
    imgShowError(status, text);
    fprintf(stderr, "%s: %s (0x%08X)\n", step, text, (unsigned)status);
    exit(1);
}

static uint32_t get(uint32_t session, uint32_t attribute)
{
    uint32_t value;
    check(imgGetAttribute(session, attribute, &value), "Reading an attribute");
    return value;
}

static Window openWindow(Display* display, const char* title, uint32_t width, uint32_t height)
{
    const Window window = XCreateSimpleWindow(display, DefaultRootWindow(display), 0, 0, width, height, 0, 0, 0);
    Atom closing = XInternAtom(display, "WM_DELETE_WINDOW", False);
    XSetWMProtocols(display, window, &closing, 1);
    XSelectInput(display, window, KeyPressMask);
    XStoreName(display, window, title);
    XMapWindow(display, window);
    XSync(display, False); /* the library has a connection of its own, and finds the window on the server */
    return window;
}

static int userHasHadEnough(Display* display)
{
    XEvent event;
    while (XPending(display)) {
        XNextEvent(display, &event);
        if (event.type == KeyPress || event.type == ClientMessage) return 1;
    }
    return interrupted;
}

int main(int argc, char** argv)
{
    const char* interfaceName = argc > 1 ? argv[1] : "img0";
    const unsigned long wanted = argc > 2 ? strtoul(argv[2], NULL, 10) : ~0ul;
    void* ring[ringSize] = {NULL}; /* the library provides the buffers */
    unsigned long shown = 0, lost = 0;
    uint32_t interfaceId, session, next = 0;

    Display* display = XOpenDisplay(NULL);
    if (!display) {
        fprintf(stderr, "There is no X11 display.\n");
        return 1;
    }
    signal(SIGINT, interrupt);
    signal(SIGTERM, interrupt);

    check(imgInterfaceOpen(interfaceName, &interfaceId), "Opening the board");
    check(imgSessionOpen(interfaceId, &session), "Opening a session");
    const uint32_t width = get(session, IMG_ATTR_ROWPIXELS), height = get(session, IMG_ATTR_ROI_HEIGHT);
    const uint32_t bytesPerPixel = get(session, IMG_ATTR_BYTESPERPIXEL);
    if (bytesPerPixel != 1 && bytesPerPixel != 4) {
        fprintf(stderr, "Only pixels of 8 or 32 bits can be drawn as they are.\n");
        return 1;
    }
    const uint32_t format = bytesPerPixel == 1 ? GRABIX_PLOT_GREY : GRABIX_PLOT_COLOR_32;
    const Window window = openWindow(display, interfaceName, width, height);

    check(imgSetAttribute2(session, IMG_ATTR_FRAMEWAIT_MSEC, 5000u), "Setting the time limit");
    check(imgRingSetup(session, ringSize, ring, 0, 1), "Starting the ring");
    for (; shown < wanted && !userHasHadEnough(display); ++shown) {
        uint32_t number;
        void* image;
        check(imgSessionExamineBuffer2(session, next, &number, &image), "Waiting for an image");
        check(imgPlot2((void*)window, image, 0, 0, width, height, 0, 0, format), "Drawing");
        check(imgSessionReleaseBuffer(session), "Releasing the buffer");
        lost += (number - next) & numberMask; /* overwritten before their turn came */
        next = (number + 1) & numberMask;
    }
    check(imgSessionStopAcquisition(session), "Stopping");
    lost += get(session, IMG_ATTR_LOST_FRAMES); /* those that found no buffer */

    check(imgClose(interfaceId, 1), "Closing the board");
    XCloseDisplay(display);
    printf("Showed %lu frames and lost %lu.\n", shown, lost);
    return 0;
}
