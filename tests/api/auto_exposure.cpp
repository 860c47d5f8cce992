// Automatic exposure takes an image, and calculates the black level and the white level that suit it.
#include <gtest/gtest.h>

#include "grabix/grabix.h"
#include "grabix/tools.h"
#include "simulator/control.h"

namespace {

constexpr u32 tavik = 0x6011, relup = 0x6012, somav = 0x6014, pudex = 0x6015, gorup = 0x6016;

class AutoExposure : public testing::Test {
protected:
    ~AutoExposure() override { imgClose(session, 1); }

    void open(u32 typeCode)
    {
        imgClose(session, 1);
        simulator::reset();
        simulator::setBoards({simulator::describeModel(typeCode)});
        simulator::setCamera({.framesPerSecond = 0, .darkest = 40, .brightest = 120});
        EXPECT_EQ(imgInterfaceOpen("boardIndex:0", &session), 0);
        EXPECT_EQ(imgSetAttribute2(session, IMG_ATTR_FRAMEWAIT_MSEC, 10000u), 0);
    }

    template <class T = double>
    T get(u32 attribute) const
    {
        T value{};
        EXPECT_EQ(imgGetAttribute(session, attribute, &value), 0);
        return value;
    }
    std::array<double, 2> levels() const { return {get(IMG_ATTR_BLACK_REF_VOLT), get(IMG_ATTR_WHITE_REF_VOLT)}; }
    i32 run() { return grabixuAutoExposureNonSamsung(session, &black, &white); }

    u32 session = 0;
    double black = -1, white = -1;
};

} // namespace

TEST_F(AutoExposure, FindsTheLevelsOfTheImageWithoutSettingThem)
{
    for (const u32 typeCode : {tavik, relup, somav, pudex, gorup}) {
        SCOPED_TRACE(testing::Message() << std::hex << typeCode);
        open(typeCode);
        // The offset is more than 1 % of the image, so including it in the calculation would change the levels.
        EXPECT_EQ(imgSetAttribute2(session, IMG_ATTR_XOFF_BUFFER, 4096u), 0);
        EXPECT_EQ(imgSetAttribute2(session, IMG_ATTR_YOFF_BUFFER, 100u), 0);
        EXPECT_EQ(imgSetAttribute2(session, IMG_ATTR_ROWPIXELS, 1024u), 0);
        const auto before = levels();
        ASSERT_EQ(run(), 0);
        const double step = get(IMG_ATTR_MAX_WHITE_REF_VOLTS) / 256;
        EXPECT_NEAR(black / step, 40, 1);
        EXPECT_NEAR(white / step, 120, 1);
        EXPECT_EQ(levels(), before);
        EXPECT_EQ(get<u32>(IMG_ATTR_ROWPIXELS), 1024u);
    }
}

TEST_F(AutoExposure, SetsTheWidestVoltageRangeWhenTheSnapFails)
{
    open(somav);
    ASSERT_EQ(
        imgSessionTriggerConfigure2(session, GRABIX_SIGNAL_EXTERNAL, 0, GRABIX_ACTIVE_HIGH, 10, GRABIX_TRIGGER_START),
        0);
    EXPECT_EQ(run(), GRABIX_ERROR_TIMEOUT);
    EXPECT_EQ(levels()[0], 0);
    EXPECT_NEAR(levels()[1], get(IMG_ATTR_MAX_WHITE_REF_VOLTS), 0.01);
    EXPECT_EQ(black, -1);
    EXPECT_EQ(imgSetAttribute2(session, IMG_ATTR_FRAMEWAIT_MSEC, 10000u), 0);
    EXPECT_EQ(run(), 0); // the first call has removed the trigger
}

TEST_F(AutoExposure, FailsOnBoardsWithoutReferenceLevels)
{
    for (const u32 typeCode : {0x6026, 0x6017, 0x6142}) {
        open(typeCode);
        EXPECT_EQ(run(), GRABIX_ERROR_CANNOT_PERFORM);
    }
    EXPECT_EQ(grabixuAutoExposureNonSamsung(session, &black, nullptr), GRABIX_ERROR_NULL_POINTER);
    imgClose(session, 1);
    EXPECT_EQ(run(), GRABIX_ERROR_INVALID_INTERFACE);
}
