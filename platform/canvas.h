// Drawing into an X11 window or pixmap. Ids hold for the whole server, so nothing is needed of the connection that made
// them. The library for X11 is loaded with the first canvas: a computer that never draws needn't have it.
#pragma once

#include <memory>

#include "platform/types.h"

// Grey of one byte; or blue, green and red in three bytes or the first of four.
struct PixelRows {
    const u8* top;
    i64 step; // bytes to the row below, less than 0 when that comes earlier in memory
    u32 width, height;
    u32 bytesPerPixel;
};

// Has a connection of its own to the server that DISPLAY names, and belongs to one thread.
class Canvas {
public:
    // None without the library, without a server, or when the server has no such id.
    static std::unique_ptr<Canvas> open(u64 id);
    ~Canvas();

    bool isWindow() const;
    bool hasTrueColor() const { return depth_ == 24 || depth_ == 32; } // only then it can be drawn on

    // What falls outside the canvas isn't read. False when the server didn't take it all.
    bool draw(const PixelRows& rows, i32 x, i32 y);

private:
    struct Connection;
    Canvas(std::unique_ptr<Connection> server, u32 id, u32 width, u32 height, u8 depth);

    const std::unique_ptr<Connection> server_;
    const u32 id_, width_, height_;
    const u8 depth_;
};
