#include "configfiles/ini_file.h"

#include <gtest/gtest.h>

namespace {

IniFile read(const std::string& text)
{
    Status status;
    const IniFile file = IniFile::read(text, status);
    EXPECT_EQ(status.code(), 0) << text;
    return file;
}

} // namespace

TEST(IniFile, NormalizesItsFormatting)
{
    const std::string longValue(300, 'x');
    const std::pair<std::string, std::string> cases[] = {
        {"\n  \n=x\n", ""},
        {"[A]\nlast=1", "[A]\nlast = 1\n\n"},
        {" [A] \r\n a = \" one two \" \r\n\r\nb=2=3\r\n", "[A]\na = one two\nb = 2\n\n"},
        {"[A]\na=" + longValue + "\nb=2\n", "[A]\na = " + longValue + "\nb = 2\n\n"},
        {"[A]\nempty = \"\"\n\ttab=\t1\n", "[A]\nempty = \"\"\n\ttab = \t1\n\n"},
        {"; word\nother =\nblank = \" \"\na=1\n", "; word\n\nother\n\nblank\na = 1\n\n"},
    };
    for (const auto& [text, written] : cases) {
        EXPECT_EQ(read(text).write(), written);
        EXPECT_EQ(read(written).write(), written);
    }
    Status status;
    IniFile::read("a = 1\n[A]\n", status);
    EXPECT_EQ(status.code(), GRABIX_ERROR_CAMERA_FILE_CORRUPT);
}

TEST(IniFile, UsesTheFirstOfDuplicateSectionsAndKeys)
{
    IniFile file = read("[a]\nx=1\nX=2\n[B]\nonly=0\n[A]\ny=3\n");
    EXPECT_EQ(file.findValue("[A]", "X"), "1");
    EXPECT_EQ(file.findValue("[B]", "x"), std::nullopt);
    file.setValue("[A]", "Y", "4");
    file.setValue("[A]", "z", "5");
    file.setValue("[C]", "new", "6");
    file.removeKey("[A]", "x");
    file.removeKey("[B]", "only");
    EXPECT_EQ(file.write(), "[a]\nX = 2\nz = 5\n\n[A]\ny = 4\n\n[C]\nnew = 6\n\n");
}

TEST(IniFile, PreventsValuesFromAddingKeysOrSections)
{
    const std::pair<std::string, std::string> cases[] = {
        {"\"one\nevil = 1\"", "one"}, {"\"\revil = 1\"", ""}, {"\" \"", ""}, {"\"=\"", ""}, {"", ""}};
    for (const auto& [value, readBack] : cases) {
        IniFile file;
        file.setValue("[A]", "name", value);
        file.setValue("[A]", "next", "1");
        file = read(file.write());
        EXPECT_EQ(file.findValue("[A]", "name"), readBack);
        EXPECT_EQ(file.findValue("[A]", "next"), "1");
        EXPECT_EQ(file.findValue("[A]", "evil"), std::nullopt);
    }
}
