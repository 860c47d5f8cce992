#include "camerafile/language/token_reader.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace camerafile {

void reject(std::string_view message, std::string_view insertion)
{
    std::string text(message);
    if (const std::size_t place = text.find("%s"); place != text.npos) text.replace(place, 2, insertion);
    throw ParseError{std::move(text)};
}

u32 truncateToU32(double number)
{
    constexpr double limit = 0x1p62;
    return std::isnan(number) ? 0 : static_cast<u32>(static_cast<i64>(std::clamp(number, -limit, limit)));
}

const Token& TokenReader::peek()
{
    if (!next_) next_ = lexer_.lex();
    return *next_;
}

Token TokenReader::take()
{
    peek();
    return *std::exchange(next_, std::nullopt);
}

bool TokenReader::accept(std::string_view wordOrSign)
{
    if (!peek().is(wordOrSign)) return false;
    next_.reset();
    return true;
}

void TokenReader::expect(std::string_view wordOrSign, const Expectation& expectation)
{
    if (!accept(wordOrSign)) rejectNextToken(expectation);
}

void TokenReader::rejectNextToken(const Expectation& expectation)
{
    if (peek().kind == TokenKind::end) reject(expectation.atEnd);
    if (expectation.unknownWord) rejectUnknownWord(expectation.unknownWord);
    if (expectation.missing && peek().is(")")) reject(expectation.missing);
    reject(expectation.found, peek().spelling);
}

void TokenReader::rejectUnknownWord(const char* message)
{
    if (peek().kind == TokenKind::word && !isKeyword(peek().spelling)) reject(message, peek().spelling);
}

u32 TokenReader::integer()
{
    if (peek().kind != TokenKind::integer)
        rejectNextToken({"Premature end of file.  Expected an integer", "Expected an integer.  Found %s"});
    return static_cast<u32>(take().integer);
}

double TokenReader::number()
{
    if (peek().kind != TokenKind::integer && peek().kind != TokenKind::real)
        rejectNextToken(
            {"Premature end of file.  Expected a floating-point value", "Expected a floating-point value.  Found %s"});
    return take().number;
}

std::string TokenReader::text(const Expectation& expectation)
{
    if (peek().kind != TokenKind::text) rejectNextToken(expectation);
    return take().text;
}

std::optional<u32> TokenReader::acceptWord(const Words& words)
{
    for (const Word& word : words.words)
        if (accept(word.text)) return word.code;
    return std::nullopt;
}

u32 TokenReader::word(const Words& words)
{
    if (const std::optional<u32> code = acceptWord(words)) return *code;
    rejectNextToken(words.expectation);
}

template <class Content>
auto TokenReader::inParentheses(Content content)
{
    open();
    auto value = content();
    close();
    return value;
}

u32 TokenReader::integerValue()
{
    return inParentheses([&] { return integer(); });
}

double TokenReader::numberValue()
{
    return inParentheses([&] { return number(); });
}

std::string TokenReader::textValue(const Expectation& expectation)
{
    return inParentheses([&] { return text(expectation); });
}

u32 TokenReader::wordValue(const Words& words)
{
    return inParentheses([&] { return word(words); });
}

std::vector<u32> TokenReader::integerListValue()
{
    return inParentheses([&] {
        OpenEntries entries(*this);
        std::vector<u32> list{integer()};
        while (accept(",")) {
            entries.add(2);
            if (accept(")")) reject("Missing an integer after the comma");
            list.push_back(integer());
        }
        return list;
    });
}

void TokenReader::OpenEntries::add(u32 entries)
{
    reader_.entries_ += entries;
    if (reader_.entries_ > maxEntries) throw TooManyEntries();
}

} // namespace camerafile
