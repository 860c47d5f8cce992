#include "device/chips/lookup_tables.h"

#include <functional>
#include <map>
#include <numeric>

#include <gtest/gtest.h>

namespace {

// A single tap of eight bits on a single chip with eight data lines. The table leaves all values unchanged.
LutSettings plainSettings()
{
    LutSettings settings{.geometry = {1, 8}, .inputBits = 8, .outputBits = 8, .tapLanes = {1}, .white = 255};
    std::iota(settings.dataLines.begin(), settings.dataLines.end(), 0);
    return settings;
}

} // namespace

TEST(LookupTables, ApplyTheirSettings)
{
    using S = LutSettings;
    const auto tenBitsOnTwoChips = [](S& s) { s.geometry.chips = 2, s.inputBits = s.outputBits = 10; };
    const struct {
        std::function<void(S&)> change;
        std::map<u32, u32> entries;
    } cases[] = {
        {[](S& s) { s.tapLanes = {0}; }, {{0, 0}, {77, 77}, {255, 255}}},
        {[](S& s) { s.black = s.white = 10; }, {{10, 0}, {11, 255}}},
        {[](S& s) { s.black = 50, s.white = 150; }, {{50, 0}, {51, 3}, {101, 130}, {150, 255}}},
        {[](S& s) { s.type = binaryTable, s.lowThreshold = 50, s.highThreshold = 100; },
         {{49, 0}, {50, 255}, {100, 255}, {101, 0}}},
        {[](S& s) { s.type = inverseBinaryTable, s.lowThreshold = 256 + 50, s.highThreshold = 100; },
         {{49, 255}, {50, 0}}},
        {[](S& s) { s.gain = 2; }, {{100, 200}, {200, 255}}},
        {[](S& s) { s.outputBits = 6; }, {{255, 63}}},
        {[](S& s) { s.outputBits = 10; }, {{255, 255}}},
        {[](S& s) { s.type = userTable; }, {{77, 77}}}, // the user has set no table
        {[](S& s) { s.dataLines[0] = 7, s.dataLines[7] = 0, s.dataLines[1] = 9; }, {{1, 128}, {0x84, 5}, {2, 0}}},
        {[&](S& s) { tenBitsOnTwoChips(s), s.type = inverseLogTable, s.gain = 2; }, {{77, 77}, {256 + 0xFE, 2}}},
        {[&](S& s) { tenBitsOnTwoChips(s), s.type = inverseTable; }, {{1, 254}, {256 + 0xFE, 1}}},
        // Each chip has room for two components of eight bits. The pixel has three, so the upper half of the second
        // chip is unused.
        {[](S& s) {
             s.geometry = {2, 16}, s.components = 3, s.type = inverseTable;
         },
         {{0x1234, 0xEDCB}, {0x11234, 0xFFCB}}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(&c - cases);
        LutSettings settings = plainSettings();
        c.change(settings);
        Status status;
        const MemoryBlock image = buildSecondGenLut(settings, {}, status);
        ASSERT_EQ(status.code(), 0);
        for (const auto& [address, expected] : c.entries) {
            const u32 entry = settings.geometry.bits == 8 ? static_cast<u8*>(image.data())[address]
                                                          : static_cast<u16*>(image.data())[address];
            EXPECT_EQ(entry, expected) << "at " << address;
        }
    }
}

TEST(LookupTables, RejectInvalidComponentsAndDataLines)
{
    const auto statusAfter = [](auto change) {
        LutSettings settings = plainSettings();
        change(settings);
        Status status;
        buildSecondGenLut(settings, {}, status);
        return status.code();
    };
    EXPECT_EQ(statusAfter([](LutSettings& s) { s.inputBits = 0; }), GRABIX_ERROR_BAD_BITS_PER_COMPONENT);
    EXPECT_EQ(statusAfter([](LutSettings& s) { s.tapLanes = {0x80}, s.components = 2; }), GRABIX_ERROR_OUT_OF_MEMORY);
    EXPECT_EQ(statusAfter([](LutSettings& s) { s.dataLines[3] = 64; }), GRABIX_ERROR_OUT_OF_MEMORY);
}
