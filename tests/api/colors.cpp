// Decoding Bayer images, and reducing the colors of an image to a palette.
#include <gtest/gtest.h>

#include <cmath>
#include <numeric>
#include <random>

#include "grabix/grabix.h"
#include "grabix/graphical.h"
#include "platform/types.h"

namespace {

// Each table maps a raw sample to its color's share of a packed pixel, so ORing one entry from
// each of the three gives the whole pixel.
struct Tables {
    std::vector<u32> red, green, blue;

    // The green and blue tables copy the size of red, which works because red is declared first
    // and so is initialized first. A depth of 9 bits already gets 65536 entries.
    Tables(u32 bits, double redGain, double greenGain, double blueGain)
        : red(bits <= 8 ? 256 : 65536), green(red), blue(red)
    {
        EXPECT_EQ(imgCalculateBayerColorLUT(redGain, greenGain, blueGain, red.data(), green.data(), blue.data(), bits),
                  0);
    }
};

// Compares the decoded image with a simple calculation: if a pixel lacks a color, it gets the mean of its neighbors
// that have this color. At the edges, the image is mirrored.
template <class Sample>
void expectExactDecoding(int rows, int columns, u8 pattern, u32 bits, const Tables& tables)
{
    // This value marks pixels that the decoder must leave alone. It stays in the padding of the
    // expected image, so a write between the rows makes the comparison fail.
    constexpr u32 untouched = 0xA5A5A5A5;
    // The two pitches count elements, not bytes, and differ so that mixing them up changes the
    // result.
    const int sourcePitch = columns + 3, pitch = columns + 2;
    // The last row has no padding, so the buffer ends with the last sample of the image. With 3
    // rows of 4 columns it holds 2 * 7 + 4 = 18 samples.
    std::vector<Sample> mosaic((rows - 1) * sourcePitch + columns);
    std::minstd_rand noise(rows * columns + pattern);
    for (Sample& sample : mosaic) sample = static_cast<Sample>(noise() % (1 << bits));

    // The parity of the coordinates selects the letter, and this also works for -1, as -1 & 1 is
    // 1. With pattern 3, (0, 0) is R, (1, 0) and (0, 1) are G, and (1, 1) is B.
    const auto colorAt = [&](int x, int y) {
        return std::array{"GBRG", "GRBG", "BGGR", "RGGB"}[pattern][(y & 1) * 2 + (x & 1)];
    };
    // Mirroring keeps the parity, and with it the color: -1 becomes 1, and 6 of 6 becomes 4. A
    // single row or column has no such partner, so its own samples stand in for the missing color.
    const auto mirror = [](int place, int count) {
        return count == 1 ? 0 : place < 0 ? 1 : place == count ? count - 2 : place;
    };
    // A missing color occurs two or four times among the neighbors, so the count is never zero.
    // The division rounds down: 10 and 13 give 11.
    const auto level = [&](int x, int y, char color) -> u32 {
        if (colorAt(x, y) == color) return mosaic[y * sourcePitch + x];
        u32 sum = 0, count = 0;
        for (int v = y - 1; v <= y + 1; ++v)
            for (int u = x - 1; u <= x + 1; ++u)
                if (colorAt(u, v) == color) sum += mosaic[mirror(v, rows) * sourcePitch + mirror(u, columns)], ++count;
        return sum / count;
    };
    std::vector<u32> pixels((rows - 1) * pitch + columns, untouched), expected = pixels;
    for (int y = 0; y < rows; ++y)
        for (int x = 0; x < columns; ++x)
            expected[y * pitch + x] =
                tables.red[level(x, y, 'R')] | tables.green[level(x, y, 'G')] | tables.blue[level(x, y, 'B')];

    // The buffers are compared whole, including the padding between the rows.
    EXPECT_EQ(imgBayerColorDecode(pixels.data(), mosaic.data(), rows, columns, pitch, sourcePitch, tables.red.data(),
                                  tables.green.data(), tables.blue.data(), pattern, bits, 0),
              0);
    EXPECT_TRUE(pixels == expected) << columns << " x " << rows << ", pattern " << +pattern << ", bits " << bits;
}

// Sample must be wide enough for the given number of bits. Sizes of 1 reach the special case of
// mirroring, where a neighbor's place holds a sample of another color.
template <class Sample>
void expectExactDecoding(u32 bits, const Tables& tables)
{
    for (u8 pattern = 0; pattern < 4; ++pattern)
        for (const int rows : {1, 2, 3, 6})
            for (const int columns : {1, 2, 3, 4, 5, 6, 35, 258})
                expectExactDecoding<Sample>(rows, columns, pattern, bits, tables);
}

} // namespace

TEST(Bayer, ScalesTablesToEightBits)
{
    // Levels saturate, so 128 with gain 2 gives 255, and fractions can be dropped, as 2047 / 16
    // gives 127. Yet 200 * 0.9996 must give 200, so cutting off the exact product would fail. Zero
    // bits act like 8 here.
    const struct {
        u32 bits;
        double gain;
        u32 sample, level;
    } cases[] = {{8, 1, 255, 255}, {8, 2, 127, 254},      {8, 2, 128, 255},     {0, 1, 77, 77},
                 {4, 1, 15, 240},  {8, 0, 255, 0},        {12, 1, 2047, 127},   {12, 1, 65535, 255},
                 {16, 1, 511, 1},  {8, 0.9996, 200, 200}, {16, 3.999, 1000, 15}};
    for (const auto& c : cases) {
        const Tables tables(c.bits, c.gain, c.gain, c.gain);
        // The extra parentheses keep the preprocessor from splitting the macro's arguments at the
        // commas inside the braces.
        EXPECT_EQ((std::array{tables.red[c.sample], tables.green[c.sample], tables.blue[c.sample]}),
                  (std::array{c.level << 16, c.level << 8, c.level}))
            << &c - cases;
    }
}

TEST(Bayer, IsDecodedExactly)
{
    expectExactDecoding<u8>(8, Tables(8, 1.37, 1, 0.6));
    expectExactDecoding<u8>(8, Tables(8, 0, 3.999, 2));
    expectExactDecoding<u8>(6, Tables(6, 1.37, 1, 0.6));
    expectExactDecoding<u16>(9, Tables(9, 1.37, 1, 0.6));
    expectExactDecoding<u16>(16, Tables(16, 1.37, 1, 0.6));

    // The decoder must also use tables that no gain produces.
    Tables bent(8, 1, 1, 1), opaque = bent;
    // Entries 127 and 128 are now equal, so the blue table is no longer proportional to the
    // sample. The other set was copied before this change.
    bent.blue[128] = 127;
    expectExactDecoding<u8>(8, bent);
    for (u32& entry : opaque.green) entry |= 0xFF000000;
    expectExactDecoding<u8>(8, opaque);
}

TEST(Bayer, RejectsInvalidArguments)
{
    u32 t[256] = {};
    // Several arguments are wrong in most of these calls, which fixes the order of the checks.
    // Here the red gain is reported before the green gain and the null table. A gain of 4 is
    // already too large, while the tests above use 3.999.
    EXPECT_EQ(imgCalculateBayerColorLUT(4, -1, 1, nullptr, t, t, 8), GRABIX_ERROR_BAD_RED_GAIN);
    EXPECT_EQ(imgCalculateBayerColorLUT(1, -0.1, 4, t, t, t, 8), GRABIX_ERROR_BAD_GREEN_GAIN);
    EXPECT_EQ(imgCalculateBayerColorLUT(1, 1, NAN, t, t, t, 8), GRABIX_ERROR_BAD_BLUE_GAIN);
    EXPECT_EQ(imgCalculateBayerColorLUT(1, 1, 1, t, t, nullptr, 17), GRABIX_ERROR_NULL_POINTER);
    EXPECT_EQ(imgCalculateBayerColorLUT(1, 1, 1, t, t, t, 17), GRABIX_ERROR_BAD_BITS_PER_COMPONENT);
    u32 pixel;
    EXPECT_EQ(imgBayerColorDecode(&pixel, nullptr, 0, 1, 1, 1, t, t, t, 0, 8, 0), GRABIX_ERROR_NULL_POINTER);
    // An empty image is reported before the bad pattern, and in the next call the pattern before
    // the number of bits.
    EXPECT_EQ(imgBayerColorDecode(&pixel, t, 1, 0, 1, 1, t, t, t, 4, 8, 0), GRABIX_ERROR_EMPTY_BUFFER);
    EXPECT_EQ(imgBayerColorDecode(&pixel, t, 1, 1, 1, 1, t, t, t, 4, 17, 0), GRABIX_ERROR_BAD_BAYER_PATTERN);
    EXPECT_EQ(imgBayerColorDecode(&pixel, t, 1, 1, 1, 1, t, t, t, 3, 17, 0), GRABIX_ERROR_BAD_BITS_PER_COMPONENT);
}

TEST(Quantizing, IgnoresLowerBitsAndPadding)
{
    // The third value is padding between the two rows.
    const u32 pixels[] = {0x0000FF, 0xFF8040, 0x123456, 0xAAF88747, 0xFF8040};
    u32 palette[256];
    std::array<u8, 4> indices;
    // Clearing the low three bits of each channel and the top byte turns 0xFF8040 and 0xAAF88747
    // into 0xF88040. That color occurs three times and comes first in the palette, ahead of the
    // single blue pixel.
    EXPECT_EQ(imgQuantize_Tsl(pixels, 2, 2, 3, palette, indices.data()), 0);
    EXPECT_EQ(indices, (std::array<u8, 4>{1, 0, 0, 0}));
    EXPECT_EQ(palette[0], 0xF88040u);
    EXPECT_EQ(palette[1], 0x0000F8u);
    EXPECT_EQ(imgQuantize_Tsl(pixels, 2, 2, 3, nullptr, indices.data()), GRABIX_ERROR_NULL_POINTER);
}

TEST(Quantizing, ReplacesRareColorsByTheNearestInThePalette)
{
    // The first 256 colors combine every second level of red and green, and brighter colors are more frequent. The last
    // three colors occur only once.
    const auto color = [](u32 index) { return (15 - index / 16) << 20 | (15 - index % 16) << 12; };
    std::vector<u32> pixels;
    // The counts fall from 257 to 2, so each of these colors outnumbers the last three, and its
    // place in the palette equals its index.
    for (u32 index = 0; index < 256; ++index) pixels.insert(pixels.end(), 257 - index, color(index));
    // Color 40 is 0xD07000. Adding 0x800 puts green halfway between colors 40 and 39, and adding
    // 0x80800 puts the pixel equally far from 40, 39, 24 and 23. The palette has no blue, so 0xF8
    // doesn't change which color is nearest.
    pixels.insert(pixels.end(), {color(40) + 0xF8, color(40) + 0x800, color(40) + 0x80800});
    u32 palette[256];
    std::vector<u8> indices(pixels.size());
    EXPECT_EQ(imgQuantize_Tsl(pixels.data(), pixels.size(), 1, 0, palette, indices.data()), 0);
    for (std::size_t i = 0; i < pixels.size() - 3; ++i) ASSERT_EQ(palette[indices[i]], pixels[i]);
    // If several colors of the palette are equally near, the first one is chosen.
    EXPECT_EQ(std::vector(indices.end() - 3, indices.end()), (std::vector<u8>{40, 39, 23}));
}
