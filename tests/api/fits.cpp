// Fitting regions and acquisition windows to what a smart camera can transfer: lines of whole 8-byte words.
#include "tests/support/acquisition_test.h"

namespace {

constexpr Region unset = {7, 7, 7, 7};

class RegionFitting : public Acquisition {
public:
    RegionFitting()
    {
        imgClose(board, 1);
        simulator::setBoards({simulator::describeModel(0x6142)});
        open();
        set(IMG_ATTR_ROI_COMPATIBILITY_MODE, 0);
    }

    using Result = std::pair<i32, Region>;
    Result fitRegion(u32 mode, const Region& r) const
    {
        Region f = unset;
        return {imgSessionFitROI(session, mode, r[1], r[0], r[3], r[2], &f[1], &f[0], &f[3], &f[2]), f};
    }
    Result fitWindow(u32 mode, const Region& r) const
    {
        Region f = unset;
        return {
            grabixuSessionFitAcqWindow(session, mode, offsetsFirst, r[1], r[0], r[3], r[2], &f[1], &f[0], &f[3], &f[2]),
            f};
    }
    Region window() const
    {
        return {get(IMG_ATTR_ACQWINDOW_LEFT_USER_ONLY), get(IMG_ATTR_ACQWINDOW_TOP_USER_ONLY),
                get(IMG_ATTR_ACQWINDOW_WIDTH), get(IMG_ATTR_ACQWINDOW_HEIGHT)};
    }

    u32 offsetsFirst = 0;
};

} // namespace

TEST_F(RegionFitting, FindsTheNearestRegionWithoutSettingIt)
{
    const Region before = window();
    for (const auto fit : {&RegionFitting::fitRegion, &RegionFitting::fitWindow}) {
        EXPECT_EQ((this->*fit)(GRABIX_FIT_SMALLER, {16, 3, 96, 51}), Result(0, {16, 3, 96, 51}));
        EXPECT_EQ((this->*fit)(GRABIX_FIT_SMALLER, {16, 3, 99, 51}), Result(0, {16, 3, 96, 51}));
        EXPECT_EQ((this->*fit)(GRABIX_FIT_LARGER, {16, 3, 101, 51}), Result(0, {16, 3, 104, 51}));
        const auto [status, nothing] = (this->*fit)(GRABIX_FIT_SMALLER, {16, 3, 1, 51});
        EXPECT_LT(status, 0);
        EXPECT_EQ(nothing, Region{});
        EXPECT_EQ(window(), before);
        EXPECT_EQ(region(), whole);
    }
    EXPECT_EQ(imgSessionFitROI(session, 0, 3, 16, 51, 99, nullptr, nullptr, nullptr, nullptr), 0);
}

TEST_F(RegionFitting, MovesOrShrinksTheWindow)
{
    EXPECT_EQ(fitWindow(GRABIX_FIT_SMALLER, {17, 3, 96, 51}), Result(0, {24, 3, 88, 51}));
    offsetsFirst = 1;
    EXPECT_EQ(fitWindow(GRABIX_FIT_SMALLER, {17, 3, 96, 51}), Result(0, {24, 3, 96, 51}));
}

TEST_F(RegionFitting, WorksForTheWindowBeforeTheStart)
{
    ASSERT_EQ(imgGrabSetup(session, 0), 0);
    EXPECT_EQ(fitWindow(GRABIX_FIT_SMALLER, {16, 3, 99, 51}), Result(0, {16, 3, 96, 51}));
}

TEST_F(RegionFitting, RejectsTheWindowWhileAcquiring)
{
    ASSERT_EQ(imgGrabSetup(session, 1), 0);
    EXPECT_EQ(fitRegion(GRABIX_FIT_SMALLER, whole), Result(0, whole));
    EXPECT_EQ(fitWindow(GRABIX_FIT_SMALLER, whole), Result(GRABIX_ERROR_ACQUISITION_IN_PROGRESS, {}));
}

TEST_F(RegionFitting, LeavesTheStoredRegionAsWritten)
{
    set(IMG_ATTR_ROI_COMPATIBILITY_MODE, 1);
    EXPECT_EQ(grabixuSessionConfigureROIInternal(session, 10, 20, 30, 41), 0);
    Region stored = unset;
    EXPECT_EQ(grabixuSessionGetROIInternal(session, &stored[1], &stored[0], &stored[3], &stored[2]), 0);
    EXPECT_EQ(stored, (Region{20, 10, 41, 30}));
    EXPECT_EQ(get(IMG_ATTR_ROI_TOP), 10u);
}
