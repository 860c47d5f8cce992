// Lines and blocks of a camera file, and the forms of its numbers and texts. None depends on the locale.
#pragma once

#include <span>
#include <string>
#include <string_view>

#include "platform/types.h"

namespace camerafile {

std::string formatInteger(u32 bits); // with a sign
std::string formatIntegers(std::span<const u32> list);
std::string formatHex(u32 number, int leastDigits);
std::string formatNumber(double number, int decimals = 6);
std::string formatExactNumber(double number); // with six decimals where they are enough

// So that the text ends at the parenthesis behind it, and at no other.
std::string formatText(std::string_view text);

// The same for a text with escape codes. It is read back as the same bytes.
std::string formatSerialText(std::string_view text);

std::string formatStatement(std::string_view keyword, std::string_view value); // "Keyword (value)"

class TextWriter {
public:
    void line(std::string_view text);
    void statement(std::string_view keyword, std::string_view value) { line(formatStatement(keyword, value)); }

    // False if `body` wrote nothing.
    template <class Body>
    bool block(std::string_view head, Body body)
    {
        line(std::string(head) + " {");
        const std::size_t begin = text_.size();
        ++level_;
        body();
        --level_;
        const bool filled = text_.size() > begin;
        line("}");
        return filled;
    }

    // The parser refuses most blocks when they are empty. False for one that is left out.
    template <class Body>
    bool blockUnlessEmpty(std::string_view head, Body body)
    {
        const std::size_t before = text_.size();
        const bool filled = block(head, body);
        if (!filled) text_.resize(before);
        return filled;
    }

    u32 level() const { return level_; }
    std::string takeText() { return std::move(text_); }

private:
    std::string text_;
    u32 level_ = 0;
};

} // namespace camerafile
