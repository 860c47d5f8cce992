// An X server without a monitor, for tests that draw. This process and the programs that it starts find the server
// through DISPLAY.
#pragma once

#include <sys/types.h>

#include <vector>

#include "platform/types.h"

struct xcb_connection_t;

class VirtualScreen {
public:
    static constexpr u32 width = 1280, height = 1024;

    VirtualScreen(); // throws if Xvfb doesn't start
    ~VirtualScreen();
    VirtualScreen(const VirtualScreen&) = delete;

    u32 root() const { return root_; } // shows all windows

    // These functions return when the server has carried them out. New windows and pixmaps are black.
    u32 createWindow(u32 width, u32 height);
    u32 createPixmap(u32 width, u32 height, u8 depth = 24);
    void destroyWindow(u32 window);

    // Returns the pixels as 0x00RRGGBB, row by row from the top left corner.
    std::vector<u32> readPixels(u32 drawable, u32 width, u32 height) const;

    void stop(); // ends the server, but leaves DISPLAY unchanged

private:
    pid_t server_ = 0;
    xcb_connection_t* connection_ = nullptr;
    u32 root_ = 0;
};
