#include "attributes/managers.h"

#include <gtest/gtest.h>

#include <cmath>

#include "tests/support/fake_unit.h"

namespace {

constexpr i32 unfit = GRABIX_ERROR_BAD_LUT_TYPE;
constexpr i32 earlier = GRABIX_ERROR_TIMEOUT;

} // namespace

TEST(AttributeManagers, CheckNewValuesAtOnceOnlyWhileRunning)
{
    FakeUnit unit{attributeWith(1, Simple(1u, EqualTo(1u, unfit)))};
    unit.state = ExecutionState::Armed;
    EXPECT_EQ(unit.write(1, 2), unfit);
    EXPECT_EQ(unit.attributeOrZero<u32>(1), 1);

    unit.state = ExecutionState::Open;
    Status status;
    status.fail(earlier);
    unit.setAttributeU32(1, 2, status);
    EXPECT_EQ(status.code(), earlier);
    EXPECT_EQ(unit.attributeOrZero<u32>(1), 2) << "an earlier error doesn't keep a value from being stored";
    EXPECT_EQ(unit.configure(), unfit);

    unit.state = ExecutionState::Stopped;
    EXPECT_EQ(unit.write(1, 1), 0);
    EXPECT_EQ(unit.state, ExecutionState::Stopped);
    EXPECT_EQ(unit.write(1, 3), 0);
    EXPECT_EQ(unit.state, ExecutionState::CameraInitialized) << "for the next configure to refuse it";
    EXPECT_EQ(unit.attributeOrZero<u32>(1), 3);
}

TEST(AttributeManagers, CanRejectNewValuesWhileRunning)
{
    FakeUnit unit{attributeWith(1, SimpleNotSettableWhenRunning(1u, EqualTo(1u, unfit)))};
    EXPECT_EQ(unit.write(1, 2), 0);
    unit.state = ExecutionState::Committed;
    EXPECT_EQ(unit.write(1, 1), GRABIX_ERROR_ACQUISITION_IN_PROGRESS);
    EXPECT_EQ(unit.attributeOrZero<u32>(1), 2);
}

TEST(AttributeManagers, RedirectToAnotherAttribute)
{
    FakeUnit unit{attributeWith(1, Simple(Bool32(5u))),       attributeWith(2, RedirectInverted(1)),
                  attributeWith(3, Simple(u64(0x100000002))), attributeWith(4, RedirectU32ToU64(3)),
                  attributeWith(5, Redirect<u32>(4)),         attributeWith(6, Redirect<u32>(1))};
    Status status;
    EXPECT_FALSE(unit.getAttributeBool32(2, status));
    unit.setAttributeBool32(2, Bool32(7u), status);
    EXPECT_EQ(unit.getAttributeBool32(1, status), Bool32(0u));
    EXPECT_EQ(unit.getAttributeBool32(2, status), Bool32(1u));

    EXPECT_EQ(unit.getAttributeU32(5, status), 2);
    unit.setAttributeU32(5, 0xFFFFFFFF, status);
    EXPECT_EQ(unit.getAttributeU64(3, status), 0xFFFFFFFF);
    EXPECT_EQ(status.code(), 0);

    EXPECT_EQ(unit.write(6, 1), GRABIX_ERROR_INVALID_ATTRIBUTE) << "the target has another type";
}

TEST(AttributeManagers, ChangeOneSideOfARectangle)
{
    FakeUnit unit{attributeWith(1, Simple(Rect(10, 50, 20, 60))),
                  attributeWith(2, RedirectRectDimension(1, RectDimension::width)),
                  attributeWith(3, RedirectRectDimension(1, RectDimension::top)),
                  attributeWith(4, Simple(Rect(10, 50, 20, 60)), sinceAcquiring),
                  attributeWith(5, RedirectRectDimension(4, RectDimension::left))};
    EXPECT_EQ(unit.write(2, 100), 0);
    EXPECT_EQ(unit.write(3, 7), 0);
    EXPECT_EQ(unit.attributeOrZero<Rect>(1), Rect(10, 100, 7, 60));
    EXPECT_EQ(unit.attributeOrZero<Rect>(1).right, 110);
    EXPECT_EQ(unit.attributeOrZero<u32>(3), 7);

    unit.state = ExecutionState::Armed;
    EXPECT_EQ(unit.write(2, 30), 0);
    EXPECT_EQ(unit.attributeOrZero<Rect>(1).width, 100) << "accepted without effect";

    unit.state = ExecutionState::Open;
    EXPECT_EQ(unit.write(5, 1), GRABIX_ERROR_ATTRIBUTE_NOT_READABLE);
    unit.state = ExecutionState::Acquiring;
    EXPECT_EQ(unit.attributeOrZero<Rect>(4), Rect(10, 50, 20, 60)) << "not overwritten with zeros";
}

TEST(Validators, RejectValuesBeyondTheirLimits)
{
    FakeUnit unit{attributeWith(1, Simple(3u)), attributeWith(2, Simple(0.5)), attributeWith(3, Simple(1.5))};
    const auto check = [&unit](const auto& validator, auto value, i32 before = 0) {
        Status status;
        status.replace(before);
        validator.check(unit, value, status);
        return status.code();
    };
    Rect odd(1, 2, 3, 4);
    odd.right = 9;

    EXPECT_EQ(check(EqualTo(Rect(1, 2, 3, 4), unfit), odd), 0);
    EXPECT_EQ(check(EqualTo(0.5, unfit), NAN), unfit);
    EXPECT_EQ(check(InRange(0.0, 1.0, unfit), NAN), 0);
    EXPECT_EQ(check(InRange(0.0, 1.0, unfit), 1.01), unfit);
    for (const auto& [value, result] : {std::pair(0u, unfit), {1u, 0}, {8u, 0}, {9u, unfit}})
        EXPECT_EQ(check(InRange(1u, 8u, unfit), value), result) << value;
    for (const auto& [value, result] : {std::pair(-11, unfit), {-10, 0}, {10, 0}, {11, unfit}})
        EXPECT_EQ(check(InSignedRange(-10, 10, unfit), static_cast<u32>(value)), result) << value;
    for (const auto& [value, result] : {std::pair(2u, unfit), {3u, 0}, {5u, 0}, {6u, unfit}})
        EXPECT_EQ(check(InRangeAttrConst(1, 5, unfit), value), result) << value;
    for (const auto& [value, result] : {std::pair(1u, unfit), {2u, 0}, {3u, 0}, {4u, unfit}})
        EXPECT_EQ(check(InRangeConstAttr(2u, 1, unfit), value), result) << value;
    for (const auto& [value, result] : {std::pair(0.4, unfit), {0.5, 0}, {1.5, 0}, {1.6, unfit}})
        EXPECT_EQ(check(InRangeAttrAttr(2, 3, unfit), value), result) << value;
    EXPECT_EQ(check(MinimumBound(Bool32(1u), unfit), Bool32(0u)), unfit);
    EXPECT_EQ(check(MinimumBound(Bool32(1u), unfit), Bool32(5u)), 0);
    EXPECT_EQ(check(MaximumBound(4u, unfit), 5u), unfit);

    const EqualToListElement list({0, 4, 5}, unfit);
    EXPECT_EQ(check(list, 4u), 0);
    EXPECT_EQ(check(list, 1u, earlier), unfit) << "takes the place of an earlier error";
    EXPECT_EQ(check(InRange(1u, 8u, unfit), 9u, earlier), earlier);

    const MultiValidator both(MaximumBound(4u, GRABIX_ERROR_BAD_TAP_COUNT), list);
    EXPECT_EQ(check(both, 5u), GRABIX_ERROR_BAD_TAP_COUNT);
    EXPECT_EQ(check(both, 3u), unfit);
    EXPECT_EQ(check(both, 3u, earlier), earlier);
}
