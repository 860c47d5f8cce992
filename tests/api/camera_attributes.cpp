// The camera attributes, as applications set them and as tools edit them.
#include "tests/support/camera_test.h"

using namespace std::string_literals;

namespace {

class CameraAttributes : public CameraDescriptionTest {
protected:
    std::string text(const char* name) const
    {
        char buffer[64] = "";
        tell(imgGetCameraAttributeString, name, buffer, sizeof buffer);
        return buffer;
    }
};

} // namespace

TEST_F(CameraAttributes, DoNotExistWithoutACameraFile)
{
    EXPECT_EQ(ask(grabixuCameraAttributeGetNumRoots), 0);
    double value = 1;
    EXPECT_EQ(imgGetCameraAttributeNumeric(session, "Gain", &value), GRABIX_ERROR_BAD_CAMERA_ATTRIBUTE);
    EXPECT_EQ(value, 0);
    EXPECT_EQ(imgSetCameraAttributeNumeric(session, "Gain", 1), GRABIX_ERROR_BAD_CAMERA_ATTRIBUTE);
    EXPECT_EQ(imgSetCameraAttributeString(session, "Gain", "High"), GRABIX_ERROR_BAD_CAMERA_ATTRIBUTE);

    u32 size = 0, kind = 0;
    char name[32];
    tell(grabixuCameraAttributeGetInfo, GRABIX_DEFAULT_ACTIONS, &size, name, &kind);
    EXPECT_STREQ(name, "DefaultActions");
    EXPECT_EQ(size, 0);
    EXPECT_EQ(kind, GRABIX_CAMERA_OBJECT_ACTIONS);
    tell(grabixuCameraAttributeGetInfo, GRABIX_DEFAULT_ACTIONS, &size, nullptr, &kind);
    EXPECT_EQ(size, sizeof "DefaultActions");
}

TEST_F(CameraAttributes, AcceptNumbersAndTexts)
{
    const u32 exposure = addNumeric("Exposure", 3);
    tell(grabixuCameraAttributeNumericSetMultiplier, exposure, 0.5);
    tell(grabixuCameraAttributeNumericSetPrecision, exposure, 1);
    ask(grabixuCameraAttributeStringCreate, "Binning");
    EXPECT_EQ(text("exposure"), "1.500000");

    tell(imgSetCameraAttributeString, "Exposure", " 12.5 ms");
    EXPECT_EQ(state(), GRABIX_STATE_CAMERA_INITIALIZED);
    EXPECT_EQ(imgSetCameraAttributeString(session, "Exposure", "High"), GRABIX_ERROR_BAD_CAMERA_ATTRIBUTE_VALUE);
    EXPECT_EQ(imgSetCameraAttributeNumeric(session, "Exposure", 501), GRABIX_ERROR_BAD_CAMERA_ATTRIBUTE_VALUE);
    EXPECT_EQ(state(), GRABIX_STATE_CAMERA_INITIALIZED);
    EXPECT_EQ(ask<double>(imgGetCameraAttributeNumeric, "Exposure"), 12.5);
    EXPECT_EQ(ask<i32>(grabixuCameraAttributeNumericGetCurrent, exposure), 25);

    tell(imgSetCameraAttributeNumeric, "Binning", 0.1);
    EXPECT_EQ(text("Binning"), "0.100000000000000005551115");
    tell(imgSetCameraAttributeNumeric, "Binning", 2);
    double number = 0;
    EXPECT_EQ(imgGetCameraAttributeNumeric(session, "Binning", &number), GRABIX_ERROR_BAD_CAMERA_ATTRIBUTE);

    const struct {
        const char* name;
        u32 size;
        std::string buffer;
    } cuts[] = {
        {"Exposure", 0, "....."}, {"Exposure", 4, "12.\0."s}, {"Binning", 1, "\0...."s}, {"Binning", 4, "2\0\0\0."s}};
    for (const auto& cut : cuts) {
        std::string buffer = ".....";
        tell(imgGetCameraAttributeString, cut.name, buffer.data(), cut.size);
        EXPECT_EQ(buffer, cut.buffer);
    }
}

TEST_F(CameraAttributes, CannotBeChangedWhileAcquiring)
{
    addNumeric("Gain", 3);
    ask(grabixuCameraAttributeStringCreate, "Mode");
    tell(imgGrabSetup, 1);
    EXPECT_EQ(imgSetCameraAttributeNumeric(session, "Gain", 4), GRABIX_ERROR_ACQUISITION_IN_PROGRESS);
    EXPECT_EQ(imgSetCameraAttributeString(session, "Gain", "High"), GRABIX_ERROR_ACQUISITION_IN_PROGRESS);
    EXPECT_EQ(imgSetCameraAttributeString(session, "Mode", "Fast"), GRABIX_ERROR_ACQUISITION_IN_PROGRESS);
    EXPECT_EQ(text("Gain") + text("Mode"), "3.000000");
    EXPECT_EQ(state(), GRABIX_STATE_ACQUIRING);
}

TEST_F(CameraAttributes, ReturnTheirPropertiesToTools)
{
    const u32 gain = ask(grabixuCameraAttributeNumericCreate, "Gain");
    tell(grabixuCameraAttributeNumericSetCurrent, gain, -1);
    tell(grabixuCameraAttributeNumericSetDefault, gain, -2);
    tell(grabixuCameraAttributeNumericSetMin, gain, -30);
    tell(grabixuCameraAttributeNumericSetMax, gain, 40);
    tell(grabixuCameraAttributeNumericSetIncrement, gain, 5);
    tell(grabixuCameraAttributeNumericSetPrecision, gain, 6);
    tell(grabixuCameraAttributeNumericSetOffset, gain, 7);
    tell(grabixuCameraAttributeNumericSetMultiplier, gain, 8);
    tell(grabixuCameraAttributeNumericSetUnits, gain, "dB");

    const u32 copy = ask(grabixuCameraAttributeCopy, gain);
    tell(grabixuCameraAttributeDelete, gain);
    EXPECT_EQ(ask<i32>(grabixuCameraAttributeNumericGetCurrent, copy), -1);
    EXPECT_EQ(ask<i32>(grabixuCameraAttributeNumericGetDefault, copy), -2);
    EXPECT_EQ(ask<i32>(grabixuCameraAttributeNumericGetMin, copy), -30);
    EXPECT_EQ(ask<i32>(grabixuCameraAttributeNumericGetMax, copy), 40);
    EXPECT_EQ(ask(grabixuCameraAttributeNumericGetIncrement, copy), 5);
    EXPECT_EQ(ask(grabixuCameraAttributeNumericGetPrecision, copy), 6);
    EXPECT_EQ(ask<double>(grabixuCameraAttributeNumericGetOffset, copy), 7);
    EXPECT_EQ(ask<double>(grabixuCameraAttributeNumericGetMultiplier, copy), 8);
    EXPECT_EQ(ask(grabixuCameraAttributeNumericGetUnitsSize, copy), 2);
    std::string units = "....";
    tell(grabixuCameraAttributeNumericGetUnits, copy, units.data());
    EXPECT_EQ(units, "dB\0."s);

    u32 increment = 0;
    EXPECT_EQ(ask<double>(grabixuCameraAttributeNumericGetIncrementEx, copy, &increment), (5 + 7) * 8);
    EXPECT_EQ(ask<u8>(grabixuCameraAttributeNumericGetOffsetFirst, copy), 1);
    tell(grabixuCameraAttributeNumericSetOffsetFirst, copy, 0);
    EXPECT_EQ(ask<double>(grabixuCameraAttributeNumericGetFormattedValue, copy, 5), 5 * 8 + 7);
    EXPECT_EQ(ask<i32>(grabixuCameraAttributeNumericGetUnformattedValue, copy, 47), 5);
    EXPECT_EQ(ask<u8>(grabixuCameraAttributeNumericGetUnformattedValueIsValid, copy, -5), 1);
    EXPECT_EQ(ask<u8>(grabixuCameraAttributeNumericGetUnformattedValueIsValid, copy, 45), 0);
}

TEST_F(CameraAttributes, CanDependOnTheValueOfAnotherAttribute)
{
    const u32 gain = addNumeric("Gain", 0), mode = ask(grabixuCameraAttributeStringCreate, "Mode");
    const u32 low = ask(grabixuCameraAttributeStringCreateValue, mode, "Low");
    const u32 high = ask(grabixuCameraAttributeStringCreateValue, mode, "High");
    tell(grabixuConnectCameraAttributes, mode, gain, high);
    ASSERT_EQ(ask(grabixuCameraAttributeGetNumRoots), 1);
    EXPECT_EQ(ask(grabixuCameraAttributeGetRootIds), mode);
    EXPECT_EQ(ask(grabixuCameraAttributeGetNumChildren, mode, "Low"), 0);

    tell(grabixuCameraAttributeStringValueSetName, mode, high, "Higher");
    tell(grabixuCameraAttributeSetName, high, "Highest");
    ASSERT_EQ(ask(grabixuCameraAttributeGetNumChildren, mode, "HIGHER"), 1);
    EXPECT_EQ(ask(grabixuCameraAttributeGetChildrenIds, mode, "Higher"), gain);
    char name[16];
    EXPECT_EQ(ask(grabixuCameraAttributeGetInfo, gain, nullptr, name), GRABIX_CAMERA_OBJECT_NUMERIC);
    EXPECT_EQ(ask(grabixuCameraAttributeGetInfo, mode, nullptr, name), GRABIX_CAMERA_OBJECT_LIST);
    EXPECT_EQ(ask(grabixuCameraAttributeGetInfo, high, nullptr, name), GRABIX_CAMERA_OBJECT_ACTIONS);
    EXPECT_STREQ(name, "Highest");

    EXPECT_EQ(grabixuCameraAttributeStringDeleteValue(session, 0, low), GRABIX_ERROR_NOT_FOR_64_BIT);
    tell(grabixuCameraAttributeStringDeleteValue, mode, low);
    ASSERT_EQ(ask(grabixuCameraAttributeGetNumValues, mode), 1);
    EXPECT_EQ(ask(grabixuCameraAttributeGetValueIds, mode), high);
    EXPECT_EQ(ask(grabixuCameraAttributeGetNumValues, gain), 0);

    tell(grabixuCameraAttributeStringSetCurrent, mode, "Now");
    tell(grabixuCameraAttributeStringSetDefault, mode, "Usually");
    u32 length = 0;
    tell(grabixuCameraAttributeStringGetCurrent, mode, &length, name);
    EXPECT_STREQ(name, "Now");
    tell(grabixuCameraAttributeStringGetDefault, mode, &length, nullptr);
    EXPECT_EQ(length, 7);
}
