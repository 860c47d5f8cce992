// The picture that the simulated cameras see: a test chart with its size, gray steps, a mark in the top left corner,
// and the number of the frame. Each pixel depends only on its position and on this number, so tests can check a copy
// pixel by pixel.
//
// To change the picture, edit Picture::colorAt. It is called once for each pixel, before the first frame. The pixels
// that differ between frames belong to the cells described below.
#pragma once

#include <string>

#include "platform/types.h"

#define SIMULATOR_API __attribute__((visibility("default")))

namespace simulator {

// How a pixel stores a color. The components begin at the lowest bit, in the order blue, green, red.
struct SIMULATOR_API PixelFormat {
    u32 bits = 8;
    u32 components = 1;
    u32 phantomComponents = 0;
    u32 bitsPerComponent = 8;

    u32 bytes() const { return (bits + 7) / 8; }
    u32 depth() const; // the number of bits of a component
    u64 pack(u32 rgb) const;
    bool operator==(const PixelFormat&) const = default;
};

class SIMULATOR_API Picture {
public:
    Picture(u32 width, u32 height, const PixelFormat& format = {});

    u32 color(u32 x, u32 y, u32 frame) const;
    u64 pixel(u32 x, u32 y, u32 frame) const { return format_.pack(color(x, y, frame)); }

    // Only a few pixels differ between frames: the nine digits of the frame's number, and every 32nd pixel in every
    // 32nd line, beginning with the first. The gray level of these single pixels is the low byte of the number. A cell
    // is a group of pixels that always have the same color. Each digit has 5 x 7 cells, and the single pixels share the
    // last one.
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

    u32 width_, height_, unit_; // `unit_` is the scale of the texts: 1 for small pictures
    PixelFormat format_;
    Text corner_, size_, frame_, number_;
};

} // namespace simulator
