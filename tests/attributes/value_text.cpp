#include "attributes/value_text.h"

#include <gtest/gtest.h>

#include <cmath>

namespace {

template <class T>
void roundTrip(const T& value, const std::string& line)
{
    EXPECT_EQ(toText(value) + "\n", line);
    const std::string text = line + "next";
    std::string_view rest = text;
    T read{};
    EXPECT_TRUE(takeValue(rest, read)) << line;
    EXPECT_EQ(read, value) << line;
    EXPECT_EQ(rest, "next");
}

template <class T>
void refuses(std::initializer_list<const char*> texts)
{
    for (const char* text : texts) {
        std::string_view rest = text;
        T value{};
        EXPECT_FALSE(takeValue(rest, value)) << text;
        EXPECT_EQ(rest, text);
        EXPECT_EQ(value, T());
    }
}

} // namespace

TEST(ValueText, ReadsBackAsItWasWritten)
{
    roundTrip(0xFFFFFFFFu, "-1\n");
    roundTrip(Bool32(5u), "5\n");
    roundTrip(0.1, "1.00000000000000006e-01\n");
    roundTrip(-1e300, "-1.00000000000000005e+300\n");
    roundTrip(u64(0x100000002), "00000001:00000002\n");
    roundTrip(~u64(0), "FFFFFFFF:FFFFFFFF\n");
    roundTrip(Rect(1, 3, 2, 4), "1 2 3 4\n");
    WaveformVector waveform{7, 0x80000000};
    std::string zeros;
    for (int i = 0; i < 30; ++i) zeros += " 0";
    roundTrip(waveform, "32 7 -2147483648" + zeros + "\n");
    for (const std::string text : {"", "abc", "\r\n", " x", "5 "})
        roundTrip(text, std::to_string(text.size()) + " " + text + "\n");
}

TEST(ValueText, ReadsAVectorOfAnotherLength)
{
    LinesVector lines;
    lines.fill(9);
    std::string_view text = "2 1 2\n";
    EXPECT_TRUE(takeValue(text, lines));
    EXPECT_EQ(lines[1], 2);
    EXPECT_EQ(lines[2], 9);

    std::string longer = "70";
    for (int i = 0; i < 70; ++i) longer += " " + std::to_string(i);
    text = longer += "\nnext";
    EXPECT_TRUE(takeValue(text, lines));
    EXPECT_EQ(lines[63], 63);
    EXPECT_EQ(text, "next");
}

TEST(ValueText, RejectsDamagedTexts)
{
    refuses<u32>({"", "\n", "x\n", "12", "1 2\n", "+-1\n", "4294967296\n", "-2147483649\n"});
    refuses<double>({"one\n", "1.5", "1e999\n"});
    refuses<u64>({"00000001\n", "1:\n", "100000000:0\n"});
    refuses<Rect>({"1 2 3\n", "1 2 3 4 5\n"});
    refuses<LinesVector>({"-1\n", "3 1 2\n", "4000000000 1 2\n"});
    refuses<std::string>({"-1 \n", "4 abc\n", "2 abc\n", "2 ab \n", "99999999999999999999 a\n", "3abc\n"});
}
