#include "imaging/histogram.h"

#include <gtest/gtest.h>

TEST(Histogram, FindsDarkAndBrightLevelsInAllPixelFormats)
{
    // One half of the pixels is dark, and the other half is bright.
    const struct {
        SampleFormat format;
        std::vector<u8> dark, bright;
        double black, white;
    } cases[] = {
        {{8, 1, Intensity::everySample}, {10}, {200}, 9.02, 199.98},
        {{8, 1, Intensity::everySample}, {0}, {255}, 0, 254.98},
        {{10, 1, Intensity::everySample}, {44, 1}, {0, 4}, 299.02, 1022.98}, // the bright pixel has eleven bits
        {{8, 4, Intensity::firstSample}, {10, 1, 2, 3}, {200, 255, 255, 255}, 9.02, 199.98},
        {{8, 4, Intensity::luminance}, {100, 0, 0, 255}, {0, 100, 200, 0}, 10.02, 118.98},
        {{16, 3, Intensity::luminance}, {0, 0, 0, 0, 0, 1}, {0, 0, 0, 16, 0, 0}, 76.02, 2403.98},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(&c - cases);
        Status status;
        Histogram histogram(c.format, status);
        ASSERT_EQ(status.code(), 0);
        for (int i = 0; i < 500; ++i) histogram.add(c.dark), histogram.add(c.bright);
        EXPECT_NEAR(histogram.getQuantile(0.01) * (1 << c.format.bits), c.black, 1e-9);
        EXPECT_NEAR(histogram.getQuantile(0.99) * (1 << c.format.bits), c.white, 1e-9);
    }
}

TEST(Histogram, RejectsPixelsWithoutAnIntensity)
{
    const std::pair<SampleFormat, i32> cases[] = {
        {{17, 1, Intensity::everySample}, GRABIX_ERROR_BAD_BITS_PER_COMPONENT},
        {{0, 1, Intensity::everySample}, GRABIX_ERROR_CANNOT_PERFORM},
        {{8, 0, Intensity::firstSample}, GRABIX_ERROR_CANNOT_PERFORM},
        {{8, 3, Intensity::none}, GRABIX_ERROR_CANNOT_PERFORM},
        {{8, 2, Intensity::luminance}, GRABIX_ERROR_CANNOT_PERFORM},
    };
    for (const auto& [format, error] : cases) {
        Status status;
        const Histogram histogram(format, status);
        EXPECT_EQ(status.code(), error);
    }
}
