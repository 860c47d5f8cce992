#include "runtime/error_text.h"

#include <gtest/gtest.h>
#include <sys/mman.h>

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <cwchar>
#include <set>

#include "resources/messages.h"

namespace {

std::string textOf(i32 code, const char* locale = "en_US.UTF-8", u32 length = 255, u32 codePage = 0)
{
    setenv("LC_ALL", locale, 1);
    std::string buffer(length + 1, '#');
    Status status;
    getErrorTextA(code, buffer.data(), length, codePage, status);
    unsetenv("LC_ALL");
    EXPECT_EQ(status.code(), 0);
    EXPECT_EQ(buffer.back(), '#') << "written past the end";
    return buffer.substr(0, buffer.find('\0'));
}

} // namespace

TEST(ErrorText, FindsTheTextOfEveryStatus)
{
    const std::string unknown = "The error code passed into imgShowError is unknown.";
    EXPECT_EQ(textOf(0), "No error");
    EXPECT_EQ(textOf(GRABIX_STATUS(5)), " Function-specific; see function description.");
    EXPECT_EQ(textOf(GRABIX_STATUS(372)), "This image acquisition device does not support updating pulses.");
    for (const i32 code : {GRABIX_STATUS(88), GRABIX_STATUS(373), GRABIX_STATUS(0), 1, -50352})
        EXPECT_EQ(textOf(code), unknown);
}

TEST(ErrorText, UsesTheLanguageOfTheUser)
{
    const std::string german = "Kein Fehler", english = "No error";
    EXPECT_EQ(textOf(0, "de_CH.UTF-8"), german);
    EXPECT_EQ(textOf(0, "de"), german);
    EXPECT_EQ(textOf(0, "fr_FR@euro"), "Aucune erreur");
    EXPECT_EQ(textOf(0, "ja_JP"), "エラーなし");
    EXPECT_EQ(textOf(0, "it_IT.UTF-8"), english);

    setenv("LANG", "de_DE", 1);
    EXPECT_EQ(textOf(0, ""), german);
    EXPECT_EQ(textOf(0, "C"), english);
    unsetenv("LANG");
}

TEST(ErrorText, TruncatesTextsBetweenCharacters)
{
    EXPECT_EQ(textOf(0, "en", 0), "#");
    EXPECT_EQ(textOf(0, "en", 1), "");
    EXPECT_EQ(textOf(0, "en", 6), "No er");
    EXPECT_EQ(textOf(0, "en", 9), "No error");
    EXPECT_EQ(textOf(0, "ja", 6), "エ");
    EXPECT_EQ(textOf(0, "ja", 6, 932), "\x83\x47\x83\x89");

    wchar_t wide[5] = L"####";
    Status status;
    getErrorTextW(0, wide, 3, status);
    EXPECT_EQ(std::wmemcmp(wide, L"No\0#", 5), 0);
}

TEST(ErrorText, RejectsBuffersThatCannotBeWritten)
{
    void* const constant = mmap(nullptr, 4096, PROT_READ, MAP_PRIVATE | MAP_ANONYMOUS, -1, 0);
    for (void* buffer : {static_cast<void*>(nullptr), constant}) {
        Status narrow, wide;
        getErrorTextA(0, static_cast<char*>(buffer), 255, 0, narrow);
        getErrorTextW(0, static_cast<wchar_t*>(buffer), 255, wide);
        EXPECT_EQ(narrow.code(), GRABIX_ERROR_NULL_POINTER);
        EXPECT_EQ(wide.code(), GRABIX_ERROR_NULL_POINTER);
    }
    munmap(constant, 4096);
}

TEST(ErrorText, ExistsInAllLanguagesAndFitsIntoApplicationBuffers)
{
    const auto numbers = [](const Messages& messages) {
        std::multiset<i32> result;
        for (const Message& message : messages) result.insert(message.number);
        return result;
    };
    for (const Messages* messages : {&englishMessages, &germanMessages, &frenchMessages, &japaneseMessages}) {
        EXPECT_EQ(numbers(*messages), numbers(englishMessages));
        for (const Message& message : *messages) EXPECT_LT(std::strlen(message.text), 255) << message.text;
    }
}
