// Draws images into an X11 window or pixmap. An id is valid on every connection to the X server, so the application's
// own connection isn't needed. libxcb is loaded when the first canvas is opened, so that computers that never draw
// don't need it.
#pragma once

#include <memory>

#include "platform/types.h"

// The pixels of an image. A pixel has one byte for gray, or three or four bytes that begin with blue, green and red.
struct PixelRows {
    const u8* top;
    i64 step; // distance to the row below in bytes; negative if the rows are stored from bottom to top
    u32 width, height;
    u32 bytesPerPixel;
};

// A window or pixmap on the X server that the environment variable DISPLAY names. Use and destroy each object only in
// the thread that has opened it.
class Canvas {
public:
    // Returns nullptr if libxcb is missing, the server can't be reached, or it has no window or pixmap with this id.
    static std::unique_ptr<Canvas> open(u64 id);
    ~Canvas();

    bool isWindow() const;
    bool hasTrueColor() const { return depth_ == 24 || depth_ == 32; } // required for draw()

    // Draws the part of the image that lies inside the canvas. Doesn't read the other pixels. Returns false if the
    // server didn't accept the whole image.
    bool draw(const PixelRows& rows, i32 x, i32 y);

private:
    struct Connection;
    Canvas(std::unique_ptr<Connection> server, u32 id, u32 width, u32 height, u8 depth);

    const std::unique_ptr<Connection> server_;
    const u32 id_, width_, height_;
    const u8 depth_;
};
