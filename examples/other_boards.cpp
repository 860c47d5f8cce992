// Replaces the simulated boards with a single one, whose camera is slow and loses two frames.
//
// Section 10 of docs/guide.md shows how to compile such a program.
#include "simulator/control.h"

#include "check.h"

int main()
{
    simulator::BoardDescription board = simulator::describeModel(0x6022); // a Nusto
    board.cameras[0].framesPerSecond = 5;
    board.cameras[0].lostFrames = {3, 4}; // counted from 0 at each start
    simulator::setBoards({board});

    void* ring[4] = {};
    uint32_t session, lost;
    check(imgInterfaceOpen("boardIndex:0", &session), "Opening the board"); // needs no interface file
    check(imgRingSetup(session, 4, ring, 0, 1), "Starting the ring");
    check(imgSessionWaitBuffer(session, 3, 5000), "Waiting for four images");
    check(imgGetAttribute(session, IMG_ATTR_LOST_FRAMES, &lost), "Reading the lost frames");
    check(imgClose(session, 1), "Closing the board");
    std::printf("Lost %u frames.\n", lost);
}
