#include "device/chips/acquisition_window.h"

#include <gtest/gtest.h>

namespace {

TapConfiguration tapsWith(u32 count, u32 width, u32 bytesPerPixel = 1)
{
    TapConfiguration taps{.window = Rect(0, width, 0, 100),
                          .bytesPerPixel = bytesPerPixel,
                          .horizontalScale = 1,
                          .verticalScale = 1,
                          .touchedTaps = count};
    for (u32 i = 0; i < count; ++i)
        taps.regions[i] = {.rect = taps.window, .direction = normalDirection, .dataLanes = 1u << i};
    return taps;
}

constexpr u32 megabyte = 0x100000;

AcquisitionWindowBlock fill(const TapConfiguration& taps, SecondGenAcqWindow window = {megabyte}, i32 expected = 0)
{
    Status status;
    const AcquisitionWindowBlock block = fillAcquisitionWindowBlock(window, taps, status);
    EXPECT_EQ(status.code(), expected);
    return block;
}

} // namespace

TEST(AcquisitionWindow, PlacesTheTapsSideBySide)
{
    TapConfiguration taps = tapsWith(2, 800);
    taps.regions[1].direction = pixelsLeft;
    taps.verticalScale = 2;
    taps.fieldMode = 1;
    EXPECT_EQ((std::bit_cast<std::array<u32, 20>>(fill(taps, {megabyte, 3}))),
              (std::array<u32, 20>{0, 199, 0, 0, 0, 1, 0, 0, 0, 0, 5000, 3, 200, 99, 0x5500, 60000, 20000, 3, 100, 2}));
}

TEST(AcquisitionWindow, SplitsLongLinesOfASingleTap)
{
    for (const auto& [words, piece] : {std::pair{4095u, 4095u}, {8192, 2048}, {4100, 4}}) {
        const AcquisitionWindowBlock block = fill(tapsWith(1, words * 8));
        EXPECT_EQ((std::array{block.lineLength, block.lastWordOfTap, block.tapLineLength}),
                  (std::array{piece, piece - 1, words}));
    }
    TapConfiguration interlaced = tapsWith(1, 8192 * 8);
    interlaced.fieldMode = 1;
    for (const TapConfiguration& taps : {interlaced, tapsWith(2, 2500 * 8), tapsWith(1, 4097 * 8)}) {
        Status status;
        checkLineGeometry(taps, status);
        EXPECT_EQ(status.code(), GRABIX_ERROR_ROI_TOO_LARGE);
    }
}

TEST(AcquisitionWindow, SelectsTheLaneOfEachByte)
{
    constexpr struct {
        u32 bytesPerPixel, lanes;
        bool swapColumns, swapRGB;
        u8 selectors;
    } cases[] = {
        {1, 0b0100, true, false, 0xAA}, {2, 0b0011, false, false, 0x44}, {2, 0b0011, true, false, 0x11},
        {3, 0b1110, true, false, 0x39}, {4, 0b1111, false, false, 0xE4}, {4, 0b1111, true, false, 0x4E},
        {4, 0b1111, false, true, 0xC6}, {4, 0b1111, true, true, 0x6C},   {1, 0b0001, false, true, 0xC6},
    };
    for (const auto& c : cases) {
        TapConfiguration taps = tapsWith(1, 640, c.bytesPerPixel);
        taps.regions[0].dataLanes = c.lanes;
        const SecondGenAcqWindow window{.memorySize = megabyte, .swapColumns = c.swapColumns, .swapRGB = c.swapRGB};
        EXPECT_EQ(+fill(taps, window).laneSelectors[0], +c.selectors) << &c - cases;
    }
}

TEST(AcquisitionWindow, ComputesHowMuchMemoryIsUsed)
{
    EXPECT_EQ(fill(tapsWith(1, 640)).memoryLimit, 131040u);
    EXPECT_EQ(fill(tapsWith(1, 512), {128 * megabyte}).memoryLimit, 0x1000000u - 64);
    EXPECT_EQ(
        fill(tapsWith(1, 640), {.memorySize = 128 * megabyte, .onboardFrames = 2, .usesWholeMemory = true}).memoryLimit,
        0xFFFFFFu);
    TapConfiguration interlaced = tapsWith(1, 640);
    interlaced.fieldMode = 1;
    EXPECT_EQ(fill(interlaced).memoryLimit, 128000u);
    fill(interlaced, {100000}, GRABIX_ERROR_NOT_ENOUGH_ONBOARD_MEMORY);
    fill(tapsWith(1, 4), {megabyte}, GRABIX_ERROR_NOT_ENOUGH_ONBOARD_MEMORY);
}
