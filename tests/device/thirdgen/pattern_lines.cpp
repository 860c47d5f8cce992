#include <gtest/gtest.h>

#include "device/thirdgen/pattern_lines_third_gen.h"

TEST(PatternLines, EncodeTimesAsDistancesFromTheLargestValue)
{
    const struct {
        PGTransitions transitions;
        u32 minimum;
        std::vector<std::pair<u32, u32>> entries;
    } cases[] = {
        {{}, 100, {}},
        {{{10, 3}, {30, 1}}, 0, {{3, 0xFFFFFF - 9}, {1, 0xFFFFFF - 29}}},
        {{{10, 3}, {30, 1}}, 100, {{3, 0xFFFFFF - 9}, {1, 0xFFFFFF - 29}, {0, 0xFFFFFF - 99}}},
        {{{0x1000000, 1}}, 0, {{1, 0xFF000000}}},
        {{{1, 1}},
         0x1000000,
         {{1, 0xFFFFFFFF}, {0, 0xFF000000}}}, // a minimum of more than 24 bits also needs 32-bit times
    };
    for (const auto& c : cases) {
        std::vector<std::pair<u32, u32>> entries;
        for (const PGWaveformEntry& entry : makeWaveformThirdGen(c.transitions, c.minimum))
            entries.emplace_back(entry.lineMask, entry.ticks);
        EXPECT_EQ(entries, c.entries) << c.minimum;
    }
}
