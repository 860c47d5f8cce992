#include "camerafile/description/serial_action.h"

#include <gtest/gtest.h>

using namespace camerafile;
using namespace std::string_literals;

TEST(SerialTemplates, InsertTheValue)
{
    const struct {
        std::string text;
        i32 value;
        std::string bytes;
    } cases[] = {
        {"no template\n", 1, "no template\n"},
        {"EXP %2r\r", 300, "EXP \x01\x2C\r"},
        {"%^2R", 0x1234, "\x34\x12"},
        {"%3r", 0x1234, " \x12\x34"},
        {"%03r", 0x1234, "\0\x12\x34"s},
        {"%^03r", 0x1234, "\x34\x12\0"s},
        {"%1r", 0x1234, "\x34"},
        {"%6r", 0x1234, "  \x12\x34  "},
        {"%r", 0x120034, "\x12\0\x34"s},
        {"%r", 0, " "},
        {"%r", -2, "\xFF\xFF\xFF\xFE"},
        {"%2r", -2, "\xFF\xFE"},
        {"%2r\r\n", 0x4142, "AB\r"},
        {"a%d b%1r!", 0x41, "aA!"},           // a raw field takes precedence, and the text between is dropped
        {"\0%1r\0%d\n"s, 0x41, "\0A\0%d\n"s}, // a zero byte ends the template
        {"GAIN %d\r\n", -7, "GAIN -7\r\n"},
        {"%04X", 0x1234, "1234"},
        {"%-+5.2i|", 7, "+07  |"},
        {"%#o", -1, "037777777777"},
        {"%lu", -1, "4294967295"},
        {"%hx", -1, "ffff"},
        {"%hhx", -1, "ff"},
        {"<%c>", 0, "<\0>"s},
        {"100%%", 1, "100%"},
        {"%%%d%%", 5, "%5%"},
        {"%4096d", 1, std::string(4095, ' ') + "1"},
        // Formats that would read other arguments, or write through one, remain unchanged.
        {"%s%n%f%*d%1$d%lld%", 5, "%s%n%f%*d%1$d%lld%"},
        {"%d %d", 5, "5 %d"},
    };
    for (const auto& c : cases) {
        Status status;
        EXPECT_EQ(expandTemplate(c.text, c.value, status), c.bytes) << c.text;
        EXPECT_EQ(status.code(), 0) << c.text;
    }
}

TEST(SerialTemplates, ExpandLongTextsQuickly)
{
    constexpr std::size_t length = 50'000;
    const std::string tail = std::string(length, '0') + "xr";
    Status status;
    EXPECT_EQ(expandTemplate(std::string(length, '%') + tail, 5, status), std::string(length / 2, '%') + tail);
}

TEST(SerialTemplates, RejectHugeFields)
{
    for (const char* text : {"%4097r", "%4097d", "%.4097d", "%4294967297r", "%99999999999999999999999d"}) {
        Status status;
        expandTemplate(text, 1, status);
        EXPECT_EQ(status.code(), GRABIX_ERROR_OUT_OF_MEMORY) << text;
    }
}

TEST(SerialChecksum, BeginsWithItsHighByte)
{
    std::string bytes = "abc";
    appendChecksum(bytes);
    EXPECT_EQ(bytes, "abc\x18\x32");
}
