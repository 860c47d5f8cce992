// What the second generation's front ends are told beside the front-end block of the setup.
#pragma once

#include <array>
#include <cstddef>

#include "platform/types.h"
#include "protocol/padding.h"

// ---- `Tavik` and `Gorup` ------------------------------------------------------------------------------------------

inline constexpr u32 decoderOutputRegister = 30;
enum DecoderOutput : u8 { luminanceOutput = 4, rgbOutput = 6, rawOutput = 10 };

// What is done with the colors behind the video decoder. The first three are `Gorup`'s.
struct ColorPathRecord {
    u8 hueOffset = 0;
    u8 coringLevel = 0;
    u8 hueReplacement = 0;
    u8 referenceColor = 0;
    std::array<u8, 2> gains{}; // of the two other colors, in 512ths above 1
    u8 convertsToHSL = 0;
};
static_assert(sizeof(ColorPathRecord) == 7);

// The lookup tables of `Gorup`, by the byte of a pixel that each gives: also lightness, saturation and hue. For the
// last two, the row is the size of 2 red - green - blue, and the column that of green - blue.
struct ColorTables {
    std::array<u8, 256> blue;
    std::array<std::array<u8, 256>, 512> green, red;
};
static_assert(sizeof(ColorTables) == 262400 && namesAllItsBytes<ColorTables>);

// ---- `Somav` and `Pudex` ------------------------------------------------------------------------------------------

// Half of a symmetric filter of seven taps: three in 64ths, then the center in 128ths.
using ChromaFilter = std::array<i32, 4>;

// ---- `Kimro` and `Mivra` ------------------------------------------------------------------------------------------

struct CameraLinkBlock {
    u8 dataConfiguration = 0;
    u8 timeMultiplex = 0; // with the next: data valid is ignored
    u8 mediumConfiguration = 0;
    u8 dataValidLow = 0;
    u8 enablesLow = 0;
};
static_assert(sizeof(CameraLinkBlock) == 5);

// `Kimro` has this in place of lookup tables.
struct ThresholdBlock {
    enum Mode : u8 { binary = 1, inverse = 2 };
    u16 low = 0;
    u16 high = 0;
    u8 mode = 0;
    u8 depth = 0; // a bit each for components of 10, 12, 14 and 16 bits
};
static_assert(sizeof(ThresholdBlock) == 6 && namesAllItsBytes<ThresholdBlock>);

// ---- All but `Relup` ----------------------------------------------------------------------------------------------

// Lengths and offsets count words of eight bytes.
struct AcquisitionWindowBlock {
    static constexpr u32 taps = 4;
    static constexpr u8 redAndBlueSwapped = 0xC6; // the lanes 2, 1, 0, 3

    std::array<u32, taps> tapStart{};
    std::array<u32, taps> reversed{};
    u32 pixelSizeCode = 0;
    u32 reserved36 = 0;
    u32 fieldLength = 0;
    u32 tapMask = 0;
    u32 lineLength = 0; // this and the next are those of a piece when a long line is split
    u32 lastWordOfTap = 0;
    std::array<u8, taps> laneSelectors{};
    u32 memoryLimit = 0;
    u32 imageLength = 0;
    u32 onboardFrames = 0;
    u32 tapLineLength = 0;
    u32 tapsInUse = 0;
};
static_assert(sizeof(AcquisitionWindowBlock) == 80 && offsetof(AcquisitionWindowBlock, laneSelectors) == 56);
