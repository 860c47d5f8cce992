// An X server that nobody sees, for tests of what draws: the process and the programs it starts find it through
// DISPLAY.
#pragma once

#include <sys/types.h>

#include <vector>

#include "platform/types.h"

struct xcb_connection_t;

class VirtualScreen {
public:
    static constexpr u32 width = 1280, height = 1024;

    VirtualScreen(); // throws when Xvfb doesn't start
    ~VirtualScreen();
    VirtualScreen(const VirtualScreen&) = delete;

    u32 root() const { return root_; } // shows all windows

    // These have reached the server when they return. What they make is black.
    u32 createWindow(u32 width, u32 height);
    u32 createPixmap(u32 width, u32 height, u8 depth = 24);
    void destroyWindow(u32 window);

    // From the top left corner, row after row, as 0x00RRGGBB.
    std::vector<u32> readPixels(u32 drawable, u32 width, u32 height) const;

    void stop(); // the server ends, and DISPLAY goes on naming it

private:
    pid_t server_ = 0;
    xcb_connection_t* connection_ = nullptr;
    u32 root_ = 0;
};
