// The seven layouts, which are the ways in which the taps of a camera share the image.
#pragma once

#include "protocol/rect.h"

enum class TapLayout : u32 {
    Normal = 0,
    LeftRight = 1,
    TopBottom = 2,
    Adjacent = 3,
    SplitAdjacent = 4,
    Stacked = 5,
    FourQuadrant = 6,
};
inline constexpr u32 tapLayouts = 7;

// Describes a layout by two grids. `frames`: each tap delivers one frame, and all frames together have the size of the
// image. `blocks`: the image is divided into blocks. Each block comes from one tap, or from several taps that alternate
// pixel by pixel or line by line. For example, two taps that deliver the left and the right half have two frames and
// two blocks. Two taps that alternate pixel by pixel have two frames, but only one block.
struct TapGrid {
    struct Size {
        u32 across, down;
    };
    Size frames, blocks;

    u32 pixelInterleave() const { return frames.across / blocks.across; }
    u32 lineInterleave() const { return frames.down / blocks.down; }
    u32 tapsOfBlock() const { return pixelInterleave() * lineInterleave(); }
};

struct TapLayoutRow {
    u32 fewestTaps, mostTaps;
    TapGrid grid; // 0 stands for the number of taps

    TapGrid gridFor(u32 taps) const;
};
const TapLayoutRow& layoutRow(TapLayout layout);

// Returns the frame that one tap delivers. In field mode, which only the layout Normal supports, this is a field.
Rect frameOfOneTap(const Rect& image, TapGrid::Size frames, bool fieldMode);

// In field mode, an image consists of both fields, and users count the top of a rectangle in lines of a field. These
// functions convert it to and from lines of the image. The height always counts lines of the image.
Rect userToImage(const Rect& rect, bool fieldMode);
Rect imageToUser(const Rect& rect, bool fieldMode);
