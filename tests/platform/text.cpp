/*
 * Checks conversions between wide strings, UTF-8 and code pages, including damaged input, which
 * must yield replacement characters instead of failing.
 */
#include "platform/text.h"

#include <gtest/gtest.h>

TEST(Text, ConvertsBetweenWideCharactersAndUtf8)
{
    const struct {
        const wchar_t* wide;
        const char* utf8;
    } cases[] = {{L"", ""},
                 {L"Bild \u00E4\u0416", "Bild \xC3\xA4\xD0\x96"},
                 {L"\u753B\U0001F4F7", "\xE7\x94\xBB\xF0\x9F\x93\xB7"}};
    for (const auto& c : cases) {
        EXPECT_EQ(toUtf8(c.wide), c.utf8);
        EXPECT_EQ(toWide(c.utf8), c.wide);
    }
}

TEST(Text, ReplacesInvalidCharacters)
{
    const std::wstring broken = {wchar_t(0xD800), wchar_t(0x110000), L'a'};
    // A surrogate and a number above 0x10FFFF become U+FFFD. The "a" is written as \x61, since a
    // plain letter would be read as part of the escape before it.
    EXPECT_EQ(toUtf8(broken), "\xEF\xBF\xBD\xEF\xBF\xBD\x61");
    // A continuation byte without a beginning, an overlong slash, a surrogate, an incomplete character, and a byte that
    // never occurs in UTF-8.
    for (const char* damaged : {"\x80", "\xE0\x80\xAF", "\xED\xA0\x80", "\xE7\x94", "\xF5"})
        EXPECT_EQ(toWide(damaged + std::string("a")).back(), L'a') << damaged;
    // A damaged sequence gives one replacement character, not one for each byte.
    EXPECT_EQ(toWide("\xE7\x94"), L"\xFFFD");
    EXPECT_EQ(toWide("\xED\xA0\x80"), L"\xFFFD");
    EXPECT_EQ(toWide("\xE0\x80\xAF"), L"\xFFFD");
}

TEST(Text, ConvertsToTheEncodingOfACodePage)
{
    const struct {
        u32 codePage;
        const char* text;
    } cases[] = {{0, "\xC3\xA4\xE7\x94\xBB"},
                 {3, "\xC3\xA4\xE7\x94\xBB"},
                 {65001, "\xC3\xA4\xE7\x94\xBB"},
                 {1252, "\xE4?"},
                 {932, "?\x89\xE6"},
                 {28591, "\xE4?"},
                 {20127, "??"},
                 {4711, "\xC3\xA4\xE7\x94\xBB"}};
    // Characters that a code page lacks become question marks. The unknown page 4711 gives UTF-8.
    for (const auto& c : cases) EXPECT_EQ(toCodePage(L"\u00E4\u753B", c.codePage), c.text) << c.codePage;
}
