#include "runtime/status.h"

#include <gtest/gtest.h>

TEST(Status, KeepsTheFirstErrorAndReplacesWarningsOnlyWithErrors)
{
    const struct {
        i32 held, reported, result;
    } cases[] = {
        {0, 7, 7},   {3, 7, 3},
        {3, -1, -1}, {GRABIX_ERROR_OUT_OF_MEMORY, GRABIX_ERROR_INVALID_INTERFACE, GRABIX_ERROR_OUT_OF_MEMORY},
        {-1, 0, -1},
    };
    for (const auto& c : cases) {
        Status status;
        status.replace(c.held);
        status.merge(c.reported);
        EXPECT_EQ(status.code(), c.result) << c.held << ", then " << c.reported;
    }
}

TEST(Status, ConvertsInternalCodesForApplications)
{
    const struct {
        i32 inside, outside;
    } cases[] = {
        {0, 0},
        {5, 5},
        {GRABIX_STATUS(0x174), GRABIX_STATUS(0x174)},
        {GRABIX_STATUS(0x175), GRABIX_ERROR_ILLEGAL_OPERATION},
        {GRABIX_STATUS(0x3FF), GRABIX_ERROR_ILLEGAL_OPERATION},
        {GRABIX_STATUS(0x400), GRABIX_STATUS(0x400)},
        {GRABIX_STATUS(0x7FF), GRABIX_STATUS(0x7FF)},
        {GRABIX_STATUS(0x800), GRABIX_ERROR_ILLEGAL_OPERATION},
        {platformStatus::outOfMemory, GRABIX_ERROR_OUT_OF_MEMORY},
        {platformStatus::timeout, GRABIX_ERROR_TIMEOUT},
        {-1, GRABIX_ERROR_ILLEGAL_OPERATION},
    };
    for (const auto& c : cases) EXPECT_EQ(convertStatus(c.inside), c.outside) << c.inside;
}
