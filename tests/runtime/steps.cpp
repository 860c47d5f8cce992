#include "runtime/steps.h"

#include <string>

#include <gtest/gtest.h>

TEST(Steps, AreUndoneInReverseOrderAfterAnErrorOrLackOfMemory)
{
    const struct {
        std::function<void(Status&)> third;
        std::string done;
        i32 result;
    } cases[] = {
        {[](Status&) {}, "abd", 0},
        {[](Status& status) { status.fail(GRABIX_ERROR_TIMEOUT); }, "abBA", GRABIX_ERROR_TIMEOUT},
        {[](Status&) { throw std::bad_alloc(); }, "abBA", GRABIX_ERROR_OUT_OF_MEMORY},
    };
    for (const auto& c : cases) {
        std::string done;
        const auto note = [&](char letter) {
            return [&done, letter](Status& status) {
                if (status.ok()) done += letter;
                if (letter == 'B') status.fail(GRABIX_ERROR_CANNOT_PERFORM);
            };
        };
        Status status;
        runSteps(status, {{note('a'), note('A')}, {note('b'), note('B')}, {c.third, note('C')}, {note('d')}});
        EXPECT_EQ(done, c.done);
        EXPECT_EQ(status.code(), c.result);
    }
}
