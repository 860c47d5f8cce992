#include "attributes/attribute_file.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "platform/file.h"
#include "tests/support/fake_unit.h"

namespace {

class AttributeFile : public testing::Test {
protected:
    const std::string path = std::filesystem::temp_directory_path() / ("attributes" + std::to_string(getpid()));

    void TearDown() override { std::filesystem::remove(path); }

    i32 read(AttributeOwner& board, AttributeOwner& unit) const
    {
        Status status;
        applyAttributeFileText(readFile(path).value_or(""), board, unit, status);
        return status.code();
    }
    i32 write(const AttributeOwner& board, const AttributeOwner& unit) const
    {
        Status status;
        writeAttributeFile(path, attributeFileText(board, unit), status);
        return status.code();
    }
};

FakeUnit makeBoard(u32 number)
{
    return {attributeWith(7, Simple(number)), attributeWith(8, Simple(std::string(number, '\r')))};
}

FakeUnit makeUnit(u32 number)
{
    return {attributeWith(1, Simple(double(number))), attributeWith(2, Simple(Rect(number, 1, 2, 3))),
            attributeWith(3, Simple(WaveformVector{number})), attributeWith(4, Simple(number), always, sinceAcquiring),
            attributeWith(5, Simple(number), sinceAcquiring, always)};
}

} // namespace

TEST_F(AttributeFile, ContainsABlockForTheBoardAndOneForTheUnit)
{
    const FakeUnit board{attributeWith(0x3FF60001, Simple(-1u))};
    const FakeUnit unit{attributeWith(3, Simple(Rect(1, 2, 3, 4))), attributeWith(2, Simple(7u), sinceAcquiring)};
    EXPECT_EQ(write(board, unit), 0);
    EXPECT_EQ(readFile(path), "1\n1073086465 -1\n2\n2 0\n3 1 3 2 4\n");
}

TEST_F(AttributeFile, RestoresSettableAttributes)
{
    ASSERT_EQ(write(makeBoard(2), makeUnit(2)), 0);
    FakeUnit board = makeBoard(9), unit = makeUnit(9);
    EXPECT_EQ(read(board, unit), 0);
    EXPECT_EQ(board.attributeOrZero<u32>(7), 2);
    EXPECT_EQ(board.attributeOrZero<std::string>(8), "\r\r");
    EXPECT_EQ(unit.attributeOrZero<double>(1), 2);
    EXPECT_EQ(unit.attributeOrZero<Rect>(2), Rect(2, 1, 2, 3));
    EXPECT_EQ(unit.attributeOrZero<u32>(4), 9) << "can't be set while the unit is open";
}

TEST_F(AttributeFile, AcceptsOtherWhitespaceAndPlusSigns)
{
    for (const char* text : {"1 \n7 777 \n1\n1 2.5\t\n", "\n1\n\n7 777\n\n1\n\n1 2.5\n\n", " 1\n  7 777\n1\n\t1 2.5\n",
                             "1\n7\t777\n1\n1\t2.5\n", "+1\n+7 +777\n1\n1 +2.5\n", "1\r\n7 777\r\n1\r\n1 2.5"}) {
        std::ofstream(path) << text;
        FakeUnit board = makeBoard(9), unit = makeUnit(9);
        EXPECT_EQ(read(board, unit), 0) << text;
        EXPECT_EQ(board.attributeOrZero<u32>(7), 777) << text;
        EXPECT_EQ(unit.attributeOrZero<double>(1), 2.5) << text;
    }
}

TEST_F(AttributeFile, IgnoresBufferAddressesAndAliases)
{
    const auto make = [](u32 number) {
        return FakeUnit{attributeWith(IMG_ATTR_SNAP_BUFFER, Simple(u64(number))),
                        attributeWith(IMG_ATTR_SNAP_BUFFER_SIZE, Simple(number)),
                        attributeWith(IMG_ATTR_GRAB_BUFFER, Simple(u64(number))),
                        attributeWith(IMG_ATTR_GRAB_BUFFER_SIZE, Simple(number)),
                        attributeWith(IMG_ATTR_HVSCALE, Simple(number)),
                        attributeWith(0x3FF70000, Simple(number))};
    };
    ASSERT_EQ(write(FakeUnit{}, make(5)), 0);
    FakeUnit board{}, unit = make(0);
    EXPECT_EQ(read(board, unit), 0);
    EXPECT_EQ(unit.attributeOrZero<u64>(IMG_ATTR_SNAP_BUFFER), 0);
    EXPECT_EQ(unit.attributeOrZero<u32>(IMG_ATTR_SNAP_BUFFER_SIZE), 0);
    EXPECT_EQ(unit.attributeOrZero<u64>(IMG_ATTR_GRAB_BUFFER), 0);
    EXPECT_EQ(unit.attributeOrZero<u32>(IMG_ATTR_GRAB_BUFFER_SIZE), 0);
    EXPECT_EQ(unit.attributeOrZero<u32>(IMG_ATTR_HVSCALE), 0);
    EXPECT_EQ(unit.attributeOrZero<u32>(0x3FF70000), 5) << "the one after them";
}

TEST_F(AttributeFile, SkipsAndReportsAttributesThatTheBoardLacks)
{
    ASSERT_EQ(write(makeBoard(2), makeUnit(2)), 0);
    FakeUnit board{attributeWith(7, Simple(0u))}, unit{attributeWith(1, Simple(0.0)), attributeWith(5, Simple(0u))};
    EXPECT_EQ(read(board, unit), GRABIX_ERROR_INVALID_ATTRIBUTE);
    EXPECT_EQ(board.attributeOrZero<u32>(7), 2);
    EXPECT_EQ(unit.attributeOrZero<double>(1), 2);

    // If the unit lacks an attribute with a text, the whole text is skipped, even if it contains line breaks.
    FakeUnit withPort{attributeWith(IMG_ATTR_SERIAL_TERM_STRING, Simple(std::string("\r\n>\n"))),
                      attributeWith(0x3FF70000, Simple(5u))};
    FakeUnit withoutPort{attributeWith(0x3FF70000, Simple(0u))};
    ASSERT_EQ(write(makeBoard(2), withPort), 0);
    EXPECT_EQ(read(board, withoutPort), GRABIX_ERROR_INVALID_ATTRIBUTE);
    EXPECT_EQ(withoutPort.attributeOrZero<u32>(0x3FF70000), 5);
}

TEST_F(AttributeFile, ReportsDamageAndSetsNoBrokenValue)
{
    ASSERT_EQ(write(makeBoard(12), makeUnit(12)), 0);
    const std::string whole = *readFile(path);
    const std::size_t lastValue = whole.rfind(' ') + 1; // a cut within this value goes unnoticed
    for (std::size_t length = 0; length <= lastValue; ++length) {
        std::ofstream(path) << whole.substr(0, length);
        FakeUnit board = makeBoard(9), unit = makeUnit(9);
        EXPECT_EQ(read(board, unit), GRABIX_ERROR_FILE_OPEN_FOR_READING) << length;
        const u32 number = board.attributeOrZero<u32>(7);
        EXPECT_TRUE(number == 9 || number == 12) << number;
        const u32 left = unit.attributeOrZero<Rect>(2).left;
        EXPECT_TRUE(left == 9 || left == 12) << left;
    }
    // After an invalid value, the rest of the board's block mustn't be mistaken for the unit's block.
    std::ofstream(path) << "1\n7 x\n1\n1 5.0\n";
    FakeUnit board = makeBoard(9), unit = makeUnit(9);
    EXPECT_EQ(read(board, unit), GRABIX_ERROR_FILE_OPEN_FOR_READING);
    EXPECT_EQ(unit.attributeOrZero<double>(1), 9);
}

TEST_F(AttributeFile, ReportsThatItCannotBeOpenedOrWritten)
{
    FakeUnit board = makeBoard(1), unit = makeUnit(1);
    EXPECT_EQ(read(board, unit), GRABIX_ERROR_FILE_OPEN_FOR_READING);
    const struct {
        const char* path;
        i32 result;
    } cases[] = {{"/proc/none/file", GRABIX_ERROR_FILE_OPEN_FOR_WRITING}, {"/dev/full", GRABIX_ERROR_FILE_WRITE}};
    for (const auto& c : cases) {
        Status status;
        writeAttributeFile(c.path, attributeFileText(board, unit), status);
        EXPECT_EQ(status.code(), c.result) << c.path;
    }
}
