// Lets each allocation of a scenario fail in turn, on whichever thread it happens. The call must either report the
// error or succeed without this memory. Afterwards the same call must succeed.
#include <gtest/gtest.h>

#include <atomic>
#include <cstdlib>
#include <filesystem>
#include <functional>
#include <new>

#include "grabix/camera_description.h"
#include "grabix/configuration.h"
#include "grabix/grabix.h"
#include "grabix/tools.h"
#include "simulator/control.h"
#include "tests/support/scratch.h"

namespace {

std::atomic<i64> untilFailure{-1}; // the number of allocations before the one that fails; if negative, none fails

[[gnu::noinline]] void* allocate(std::size_t size) noexcept
{
    return untilFailure-- == 0 ? nullptr : std::malloc(size);
}

} // namespace

// clang-format off
void* operator new(std::size_t size) { if (void* memory = allocate(size)) return memory; throw std::bad_alloc(); }
void* operator new(std::size_t size, const std::nothrow_t&) noexcept { return allocate(size); }
[[gnu::noinline]] void operator delete(void* memory) noexcept { std::free(memory); }
[[gnu::noinline]] void operator delete(void* memory, std::size_t) noexcept { std::free(memory); }
// clang-format on

// Waiting for the disk thousands of times would take too long.
extern "C" __attribute__((visibility("default"))) int fsync(int)
{
    return 0;
}

namespace {

u32 board = 0, pulse = 0, attributesWhenClosed = 0, cameraAttribute = 0, pattern = 0, expression = 0;
constexpr u32 height = 32, patience = 60'000;

i32 openBoard()
{
    return imgInterfaceOpen("boardIndex:0", &board);
}

void openSmall()
{
    ASSERT_EQ(openBoard(), 0);
    ASSERT_EQ(imgSessionConfigureROI(board, 0, 0, height, 64), 0);
    ASSERT_EQ(imgSetAttribute2(board, IMG_ATTR_FRAMEWAIT_MSEC, patience), 0);
}

void openForLoading()
{
    ASSERT_EQ(openBoard(), 0);
    ASSERT_EQ(grabixuChangeExecutionState(board, GRABIX_STATE_OPEN), 0);
}

u32 get(u32 attribute)
{
    u32 value = 0;
    EXPECT_EQ(imgGetAttribute(board, attribute, &value), 0);
    return value;
}

u32 countAttributes()
{
    u32 count = 0;
    EXPECT_EQ(grabixuGetAttributeKeys(board, nullptr, &count), 0);
    return count;
}

// Makes the library create the interface files again, as if the driver had just been loaded.
void forgetDeployment()
{
    simulator::reset();
    simulator::setBoards({simulator::describeModel(0x6026)});
    std::filesystem::remove(scratchFolder() / "parameters.cameras/img0.qif");
}

i32 startRing()
{
    void* buffers[3] = {};
    return imgRingSetup(board, 3, buffers, 0, 1);
}

void expectIdleAndUnchanged()
{
    EXPECT_EQ(get(IMG_ATTR_ACQ_IN_PROGRESS), 0u);
    EXPECT_EQ(get(IMG_ATTR_ROI_HEIGHT), height);
}

void expectClosed()
{
    u32 count = 1;
    EXPECT_EQ(grabixuGetNumOpenedInterfaces(&count), 0);
    EXPECT_EQ(count, 0u);
}

// Adds a list attribute to the camera, and a numeric attribute that depends on it.
void describeCamera()
{
    openSmall();
    ASSERT_EQ(grabixuChangeExecutionState(board, GRABIX_STATE_OPEN), 0);
    u32 value = 0, gain = 0;
    ASSERT_EQ(grabixuCameraAttributeStringCreate(board, "Mode", &cameraAttribute), 0);
    ASSERT_EQ(grabixuCameraAttributeStringCreateValue(board, cameraAttribute, "Fast", &value), 0);
    ASSERT_EQ(grabixuCameraAttributeNumericCreate(board, "Gain", &gain), 0);
    ASSERT_EQ(grabixuConnectCameraAttributes(board, cameraAttribute, gain, value), 0);
}

void expectNoCopyOfTheCameraAttribute()
{
    u32 roots = 0;
    EXPECT_EQ(grabixuCameraAttributeGetNumRoots(board, &roots), 0);
    EXPECT_EQ(roots, 1u);
}

i32 snap()
{
    void* image = nullptr;
    return imgSnap(board, &image);
}

struct Scenario {
    const char* name;
    std::function<void()> prepare;
    std::function<i32()> call;          // mustn't allocate memory itself
    std::function<void()> afterFailure; // checks the state after a failure, before the call is repeated
    u32 model = 0x6026;
    i64 step = 1; // larger than 1 if testing every allocation would take a minute
};

void PrintTo(const Scenario& scenario, std::ostream* out)
{
    *out << scenario.name;
}

constexpr u32 analogModel = 0x6014, digitalModel = 0x6017, oldStyleModel = 0x6011; // all of the second generation

const Scenario scenarios[] = {
    {"Open", [] {}, openBoard, expectClosed},
    {"OpenAgainAfterClosing",
     [] {
         openSmall();
         ASSERT_EQ(grabixuChangeExecutionState(board, GRABIX_STATE_CLOSED), 0);
         attributesWhenClosed = countAttributes();
     },
     [] { return grabixuChangeExecutionState(board, GRABIX_STATE_OPEN); },
     [] { EXPECT_EQ(countAttributes(), attributesWhenClosed); }},
    {"OpenByName", [] {}, [] { return imgInterfaceOpen("img0", &board); }, expectClosed},
    {"OpenByNameForTheFirstTime", forgetDeployment, [] { return imgInterfaceOpen("img0", &board); }, expectClosed,
     0x6026, 7},
    {"OpenAnalog", [] {}, openBoard, expectClosed, analogModel},
    {"OpenDigital", [] {}, openBoard, expectClosed, digitalModel},
    {"SnapAnalog", openSmall, snap, expectIdleAndUnchanged, analogModel},
    {"SnapDigital", openSmall, snap, expectIdleAndUnchanged, digitalModel},
    {"Snap", openSmall, snap, expectIdleAndUnchanged},
    {"SnapArea", openSmall,
     [] {
         void* image = nullptr;
         return imgSnapArea(board, &image, 2, 8, 8, 16, 0);
     },
     expectIdleAndUnchanged},
    {"Ring", openSmall,
     [] {
         const i32 status = startRing();
         return status != 0 ? status : imgSessionWaitBuffer(board, 4, patience);
     },
     expectIdleAndUnchanged},
    {"Grab", openSmall, [] { return imgGrabSetup(board, 1); }, expectIdleAndUnchanged},
    {"StartWithACallback",
     [] {
         openSmall();
         ASSERT_EQ(imgGrabSetup(board, 0), 0);
     },
     [] { return imgSessionAcquire(board, 1, [](u32, i32, u32, void*) -> u32 { return 0; }); }, expectIdleAndUnchanged},
    {"RouteAndPulseOnTheTimingChip",
     [] {
         ASSERT_EQ(openBoard(), 0);
         ASSERT_EQ(imgPulseCreate(GRABIX_TIMEBASE_50_MHZ, 2, 2, GRABIX_LINE_EXTERNAL_1, 0, GRABIX_LINE_SYNLINK_1, 0,
                                  GRABIX_PULSE_SINGLE, &pulse),
                   0);
     },
     [] {
         const i32 status = imgSessionTriggerRoute(board, GRABIX_LINE_SYNLINK_0, GRABIX_LINE_EXTERNAL_0);
         return status != 0 ? status : imgPulseStart(pulse, board);
     },
     [] { EXPECT_LE(get(IMG_ATTR_NUM_SYNLINK_IN_USE), 1u); }, digitalModel},
    {"CopyACameraAttribute", describeCamera,
     [] {
         u32 copy = 0;
         return grabixuCameraAttributeCopy(board, cameraAttribute, &copy);
     },
     expectNoCopyOfTheCameraAttribute},
    {"AddATermToAnExpression",
     [] {
         openForLoading();
         ASSERT_EQ(grabixuCameraActionPGCreate(board, GRABIX_DEFAULT_ACTIONS, &pattern), 0);
         ASSERT_EQ(grabixuCameraActionPGCreateExpression(board, GRABIX_DEFAULT_ACTIONS, pattern, 0, &expression), 0);
     },
     [] {
         return grabixuCameraActionPGAddExpressionString(board, GRABIX_DEFAULT_ACTIONS, pattern, 0, expression,
                                                         GRABIX_PG_PLUS, "Exposure of the second sensor");
     },
     [] {
         u32 terms = 1;
         EXPECT_EQ(grabixuCameraActionPGExpressionGetNumOperations(board, GRABIX_DEFAULT_ACTIONS, pattern, 0,
                                                                   expression, &terms),
                   0);
         EXPECT_EQ(terms, 0u);
     }},
    {"LoadACameraFile", openForLoading, [] { return grabixuLoadCameraConfig(board, "Adimec 1000M Single.qcf"); },
     [] {}},
    {"LoadAnOldStyleCameraFile", openForLoading, [] { return grabixuLoadCameraConfig(board, "rs170.qcf"); }, [] {},
     oldStyleModel},
    {"StoreACameraFile", openSmall, [] { return grabixuStoreCameraConfig(board, "stored.qcf"); },
     expectIdleAndUnchanged},
    {"Close",
     [] {
         openSmall();
         ASSERT_EQ(startRing(), 0);
     },
     [] { return imgClose(board, 1); }, expectClosed},
};

class FailedAllocation : public testing::TestWithParam<Scenario> {};

} // namespace

TEST_P(FailedAllocation, CausesAtMostAnErrorAndLeavesTheLibraryUsable)
{
    const Scenario& scenario = GetParam();
    simulator::setBoards({simulator::describeModel(scenario.model)});
    simulator::setCamera({.framesPerSecond = 0});
    for (i64 succeeding = 0; !HasFailure(); succeeding += scenario.step) {
        SCOPED_TRACE(succeeding);
        scenario.prepare();
        untilFailure = succeeding;
        const i32 status = scenario.call();
        const bool hasFailed = untilFailure.exchange(-1) < 0;
        if (status != 0) {
            ASSERT_EQ(status, GRABIX_ERROR_OUT_OF_MEMORY);
            scenario.afterFailure();
            EXPECT_EQ(scenario.call(), 0);
        }
        ASSERT_EQ(grabixuCloseAll(), 0);
        if (!hasFailed) break;
    }
    openSmall();
    EXPECT_EQ(snap(), 0);
}

INSTANTIATE_TEST_SUITE_P(, FailedAllocation, testing::ValuesIn(scenarios), testing::PrintToStringParamName());
