// Tests how analog boards use the voltages for black and white.
#include <gtest/gtest.h>

#include "device/chips/relup_front_end.h"
#include "registry/managers/analog_range_managers.h"
#include "registry/managers/scan_mode_managers.h"
#include "registry/managers/video_front_end_managers.h"
#include "tests/support/fake_unit.h"

TEST(AnalogRange, DependsOnTheReferenceLevels)
{
    FakeUnit unit{
        attributeWith(IMG_ATTR_BLACK_REF_VOLT, Simple(0.0)),
        attributeWith(IMG_ATTR_WHITE_REF_VOLT, Simple(0.0)),
        attributeWith(IMG_ATTR_FRONT_END_BITS_PER_COMPONENT, Simple(10u)),
        attributeWith(IMG_ATTR_BITS_PER_COMPONENT, Simple(10u)),
        attributeWith(IMG_ATTR_BITSPERPIXEL, Simple(10u)),
        attributeWith(IMG_ATTR_GAIN, GainGroup1Analog()),
        attributeWith(IMG_ATTR_GAIN_VOLTAGE, GainVoltageGroup1Analog()),
        attributeWith(IMG_ATTR_ADC_BLACK, ADCBlackGroup1Analog()),
        attributeWith(IMG_ATTR_ADC_WHITE, ADCWhiteGroup1Analog()),
        attributeWith(IMG_ATTR_DYNAMIC_RANGE, DynamicRangeGroup1Analog()),
        attributeWith(IMG_ATTR_ACTUAL_BIT_DEPTH, ActualBitDepthGroup1Analog()),
    };
    Status status;
    constexpr struct {
        double black, white;
        u32 gain;
        double window;
        u32 blackCode, whiteCode;
        double dynamicRange, bitDepth;
    } cases[] = {
        {0, 0.7, 2, 0.7, 0, 1023, 10, 10},
        {0.5, 0.6, 1, 0.35, 731, 1023, 8.19, 8.19},
        {0.05, 0.15, 0, 0.2, 256, 767, 9, 9},
        {0.4, 0.4840005, 0, 0.2, 593, 1023, 8.75, 7.94}, // at the limit between two gains
        {0.3, 0.3, 0, 0.2, 1023, 1023, 0, 0},
        {0.4, 0.3, 0, 0.2, 1023, 1023, 0, 0},
        {-0.5, 1.4, 3, 1.4, 0, 1023, 10, 10}, // below the range of the converter
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(testing::Message() << c.black << " to " << c.white << " V");
        unit.setAttributeDouble(IMG_ATTR_BLACK_REF_VOLT, c.black, status);
        unit.setAttributeDouble(IMG_ATTR_WHITE_REF_VOLT, c.white, status);
        EXPECT_EQ(unit.getAttributeU32(IMG_ATTR_GAIN, status), c.gain);
        EXPECT_EQ(unit.getAttributeDouble(IMG_ATTR_GAIN_VOLTAGE, status), c.window);
        EXPECT_EQ(unit.getAttributeU32(IMG_ATTR_ADC_BLACK, status), c.blackCode);
        EXPECT_EQ(unit.getAttributeU32(IMG_ATTR_ADC_WHITE, status), c.whiteCode);
        EXPECT_NEAR(unit.getAttributeDouble(IMG_ATTR_DYNAMIC_RANGE, status), c.dynamicRange, 0.005);
        EXPECT_NEAR(unit.getAttributeDouble(IMG_ATTR_ACTUAL_BIT_DEPTH, status), c.bitDepth, 0.005);
        EXPECT_EQ(status.code(), 0);
    }
}

TEST(RelupFrontEnd, ConvertsVoltagesToCodesAndBack)
{
    constexpr struct {
        ReferenceLevels wanted;
        ReferenceCodes codes;
        double whiteReached;
    } cases[] = {
        {{0.7, 0}, {1, 47, 0}, 0.701818},
        {{0.5, 0.02}, {2, 51, 2}, 0.501905},
        {{0.8, 0.03}, {1, 54, 2}, 0.797273},
        {{1, 0.04}, {0, 51, 2}, 1.005},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.wanted.white);
        const ReferenceCodes codes = voltageToCode(c.wanted);
        EXPECT_EQ(codes.range, c.codes.range);
        EXPECT_EQ(codes.white, c.codes.white);
        EXPECT_EQ(codes.black, c.codes.black);
        EXPECT_NEAR(codeToVoltage(codes).white, c.whiteReached, 0.000001);
        EXPECT_NEAR(codeToVoltage(codes).black, c.wanted.black, 0.000001);
    }
    EXPECT_EQ(codeToVoltage({3, 55, 0}).white, 0);
}

TEST(RelupFrontEnd, ChoosesTheRangeByBothLevels)
{
    EXPECT_EQ(selectReferenceRange({1.0, 0.3}), 0u);
    EXPECT_EQ(selectReferenceRange({0.7, 0.4}), 1u);
    EXPECT_EQ(selectReferenceRange({0.6, 0.5}), 2u);
    EXPECT_EQ(selectReferenceRange({0.6, 0.58}), unusableRange);
}

TEST(ValidLockModePudex, AcceptsExternalHSyncAndVSyncOnlyIfTheBoardLocksToHSync)
{
    FakeUnit unit{};
    const auto check = [&](u32 mode) {
        Status status;
        ValidLockModePudex(GRABIX_ERROR_BAD_LOCK_MODE).check(unit, mode, status);
        return status.code();
    };
    EXPECT_EQ(check(lockToExternalHVSyncLinesOnly), 0);
    EXPECT_EQ(check(lockToExternalHVSync), GRABIX_ERROR_BAD_LOCK_MODE);
}

TEST(MicrolinearSamplesPerLine, RejectValuesFarFromTheReference)
{
    constexpr struct {
        u32 reference, lowest, highest;
    } cases[] = {{780, 734, 825}, {1000, 941, 1023}, {512, 513, 541}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.reference);
        FakeUnit unit{attributeWith(IMG_ATTR_SAMPLES_PER_LINE_REF, Simple(c.reference))};
        const auto check = [&](u32 samples) {
            Status status;
            MicrolinearSamplesPerLine().check(unit, samples, status);
            return status.code();
        };
        EXPECT_EQ(check(c.lowest - 1), GRABIX_ERROR_BAD_SAMPLES_PER_LINE);
        EXPECT_EQ(check(c.lowest), 0);
        EXPECT_EQ(check(c.highest), 0);
        EXPECT_EQ(check(c.highest + 1), GRABIX_ERROR_BAD_SAMPLES_PER_LINE);
    }
}
