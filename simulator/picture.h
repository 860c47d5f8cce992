// What the simulated cameras look at: a test chart with its size, grey steps, the way up, and the frame's number. Each
// pixel is a function of its place and of that number, so that a copy can be checked pixel by pixel.
//
// For another picture, change Picture::colorAt. It is asked once for each pixel, before the first frame; what differs
// from frame to frame is a cell.
#pragma once

#include <string>

#include "platform/types.h"

#define SIMULATOR_API __attribute__((visibility("default")))

namespace simulator {

// How a pixel holds a color. Components lie from the lowest bit up: blue, green, red.
struct SIMULATOR_API PixelFormat {
    u32 bits = 8;
    u32 components = 1;
    u32 phantomComponents = 0;
    u32 bitsPerComponent = 8;

    u32 bytes() const { return (bits + 7) / 8; }
    u32 depth() const; // bits of a component
    u64 pack(u32 rgb) const;
    bool operator==(const PixelFormat&) const = default;
};

class SIMULATOR_API Picture {
public:
    Picture(u32 width, u32 height, const PixelFormat& format = {});

    u32 color(u32 x, u32 y, u32 frame) const;
    u64 pixel(u32 x, u32 y, u32 frame) const { return format_.pack(color(x, y, frame)); }

    // Few pixels differ between frames: those of the number in the chart, and every 32nd pixel of every 32nd line, the
    // first included, whose grey is the number's low byte. Pixels that always change alike share a cell.
    static constexpr u32 cells = 9 * 5 * 7 + 1, steady = 0xFFFFFFFF;
    u32 cellAt(u32 x, u32 y) const; // `steady` for a pixel that never changes
    static u32 cellColor(u32 cell, u32 frame);

private:
    struct Text {
        std::string letters;
        u32 left, top, scale;

        u32 cellAt(u32 x, u32 y) const;
        bool isLit(u32 x, u32 y) const;
    };
    u32 colorAt(u32 x, u32 y) const;

    u32 width_, height_, unit_; // the chart is drawn in units, of which a small one has 160 by 120
    PixelFormat format_;
    Text corner_, size_, frame_, number_;
};

} // namespace simulator
