#include "camerafile/description/camera_attribute.h"

#include <cmath>
#include <limits>

#include <gtest/gtest.h>

using namespace camerafile;

TEST(NumericCameraAttributes, RoundNewValuesAndRejectInvalidOnes)
{
    constexpr i32 before = 6, lowest = std::numeric_limits<i32>::min(), highest = std::numeric_limits<i32>::max();
    const struct {
        double multiplier;
        u32 precision;
        i32 minimum, maximum;
        u32 increment;
        double displayed;
        std::optional<i32> raw;
    } cases[] = {
        {0.5, 2, 0, 100, 2, 10.004, 20},
        {0.5, 2, 0, 100, 2, 10.5, {}},
        {0.5, 0, 0, 100, 2, 10.5, 22}, // first rounded to 11
        {0.5, 2, 0, 100, 2, 50, 100},
        {0.5, 2, 0, 100, 2, 51, {}},
        {0.5, 2, 0, 100, 2, -1, {}},
        {1, 0, -10, 10, 0, -2.5, -2}, // halves are rounded up
        {1, 0, -10, 10, 3, -3, -3},
        {1, 0, -10, 10, 3, -1, {}},
        {1, 0, lowest, highest, 0xFFFFFFFF, lowest, {}},
        {1, 0, lowest, highest, 0, 1e10, {}},
        {1, 0, lowest, highest, 0, NAN, {}},
        {0, 0, lowest, highest, 0, 1, {}},
        {0, 0, lowest, highest, 0, 0, {}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(&c - cases);
        CameraAttributeNumeric attribute("Gain");
        attribute.setMultiplier(c.multiplier);
        attribute.precision = c.precision;
        attribute.minimum = c.minimum;
        attribute.maximum = c.maximum;
        attribute.increment = c.increment;
        attribute.current = before;
        Status status;
        attribute.setValue(c.displayed, status);
        EXPECT_EQ(status.code(), c.raw ? 0 : GRABIX_ERROR_BAD_CAMERA_ATTRIBUTE_VALUE);
        EXPECT_EQ(attribute.current, c.raw.value_or(before));
    }
}

TEST(NumericCameraAttributes, ApplyOffsetAndMultiplierInTheOrderInWhichTheyWereSet)
{
    CameraAttributeNumeric shifted("a"), scaled("b");
    shifted.setOffset(10);
    shifted.setMultiplier(2);
    scaled.setMultiplier(2);
    scaled.setOffset(10);
    EXPECT_EQ(shifted.getDisplayedValue(5), 30);
    EXPECT_EQ(shifted.getRawValue(30), 5);
    EXPECT_EQ(scaled.getDisplayedValue(5), 20);
    EXPECT_EQ(scaled.getRawValue(20), 5);
    EXPECT_EQ(scaled.getRawValue(-1e30), std::numeric_limits<i32>::min());
}
