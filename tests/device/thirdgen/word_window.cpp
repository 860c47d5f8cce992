#include <gtest/gtest.h>

#include "device/thirdgen/roi_third_gen.h"

TEST(WordWindow, ContainsWholeWordsAndTheNumberOfBytesToDrop)
{
    const struct {
        Rect window;
        u32 bytesPerPixel, zones;
        std::array<u32, 6> words; // top, height, first word, words, bytes to drop before and after; all 0 if rejected
    } cases[] = {
        {{3, 10, 4, 5}, 2, 1, {4, 5, 0, 4, 6, 6}},
        {{8, 8, 0, 500}, 1, 2, {0, 1000, 1, 1, 0, 0}},
        {{0, 0, 0, 5}, 1, 1, {}},
        {{8, 0, 0, 5}, 1, 1, {}},
        {{0, 8, 0, 0}, 1, 1, {}},
        {{0, 8, 0, 0x80000001}, 1, 2, {}},
        {{0x80000000, 8, 0, 5}, 2, 1, {}},
        {{0, 8 * 0xFFFFFE, 0xFFFFFE, 1}, 1, 1, {0xFFFFFE, 1, 0, 0xFFFFFE, 0, 0}},
        {{0, 8 * 0xFFFFFE + 1, 0, 1}, 1, 1, {}},
    };
    for (const auto& c : cases) {
        Status status;
        const auto [top, height, firstWord, words, before, after] =
            computeWordWindow(c.window, c.bytesPerPixel, c.zones, status);
        EXPECT_EQ((std::array{top, height, firstWord, words, before, after}), c.words)
            << c.window.left << ", " << c.window.width;
        EXPECT_EQ(status.code(), words == 0 ? GRABIX_ERROR_ROI_TOO_LARGE : 0)
            << c.window.left << ", " << c.window.width;
    }
}
