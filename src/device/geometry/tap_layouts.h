// The seven ways in which taps share an image, each as two grids, and what follows from them alone.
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

// Each tap delivers a frame, and the frames together have the size of the image. The image falls into blocks. A block
// belongs to one tap, or to several that take turns, pixel by pixel or line by line.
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

// The frame of one tap. In field mode, which only the normal layout knows, it is one field.
Rect frameOfOneTap(const Rect& image, TapGrid::Size frames, bool fieldMode);

// In field mode users count the top in lines of a field.
Rect userToImage(const Rect& rect, bool fieldMode);
Rect imageToUser(const Rect& rect, bool fieldMode);
