#include "camerafile/language/lexer.h"

#include <algorithm>
#include <cstdlib>

#include "platform/text.h"

namespace camerafile {

namespace {

constexpr std::string_view freeTextKeywords[] = {
    "Attribute",    "Command", "Current",  "Default",   "Description", "Manufacturer",         "Model",
    "CreationDate", "Name",    "Response", "TermChars", "Units",       "AcquisitionBitstream", "InterfaceInfo",
    "LightHead",
};
constexpr std::string_view keywordsWithDigitFirst[] = {"1x2", "2DRamp"};

constexpr auto isDigit = [](char c) { return c >= '0' && c <= '9'; };
constexpr auto isHexDigit = [](char c) { return isDigit(c) || (c >= 'a' && c <= 'f') || (c >= 'A' && c <= 'F'); };
constexpr auto isAlphanumeric = [](char c) { return isDigit(c) || (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); };
constexpr auto isWordCharacter = [](char c) { return isAlphanumeric(c) || c == '_'; };
constexpr auto isBlank = [](char c) { return c == ' ' || c == '\t'; };

// Returns the end of the run of characters that begins at `from` and for which `belongs` is true.
template <class Predicate>
std::size_t endOfRun(std::string_view text, std::size_t from, Predicate belongs)
{
    while (from < text.size() && belongs(text[from])) ++from;
    return from;
}

bool hasAnyOfAt(std::string_view text, std::size_t position, std::string_view oneOf)
{
    return position < text.size() && oneOf.find(text[position]) != oneOf.npos;
}

} // namespace

std::string_view trimBlanks(std::string_view text)
{
    text.remove_prefix(endOfRun(text, 0, isBlank));
    return text.substr(0, text.find_last_not_of(blanks) + 1);
}

bool Token::is(std::string_view wordOrSign) const
{
    return (kind == TokenKind::word || kind == TokenKind::sign) && spelling.size() == wordOrSign.size() &&
           equalsIgnoringCase(spelling, wordOrSign);
}

Token Lexer::lex()
{
    switch (state_) {
    case State::initial: break;
    case State::beforeText: return lexBeforeText();
    case State::insideText: return lexInsideText();
    case State::expression: return lexExpression();
    case State::interfaceKey: return lexInterfaceKey();
    }
    return lexInitial();
}

void Lexer::enterExpressionMode(const Token& first)
{
    state_ = State::expression;
    if (first.is("(")) enterText(State::expression);
}

Token Lexer::lexInitial()
{
    // Compatibility: characters that can't begin a token are skipped.
    for (skipSpace(); !rest_.empty(); rest_.remove_prefix(1), skipSpace()) {
        if (hasAnyOfAt(rest_, 0, "(){},")) return take(TokenKind::sign, 1);
        for (const std::string_view keyword : keywordsWithDigitFirst)
            if (rest_[0] == keyword[0] && equalsIgnoringCase(rest_.substr(0, keyword.size()), keyword))
                return take(TokenKind::word, keyword.size());
        if (Token number = takeNumber(); number.kind != TokenKind::end) return number;
        if (!isWordCharacter(rest_[0])) continue;
        Token word = take(TokenKind::word, endOfRun(rest_, 0, isWordCharacter));
        if (std::ranges::any_of(freeTextKeywords, [&](std::string_view keyword) { return word.is(keyword); }))
            state_ = State::beforeText;
        return word;
    }
    return {};
}

Token Lexer::lexBeforeText()
{
    skipSpace();
    if (rest_.empty()) return {};
    if (rest_[0] != '(') return take(TokenKind::invalid, 1);
    enterText(State::initial);
    return take(TokenKind::sign, 1);
}

Token Lexer::lexInsideText()
{
    std::string text;
    while (!rest_.starts_with(')')) {
        if (rest_.empty()) return {};
        if (skipLineEnd()) continue;
        // Compatibility: an escaped parenthesis doesn't end the text, but the text keeps the backslash.
        const std::size_t length = rest_.starts_with("\\)") ? 2 : 1;
        text += rest_.substr(0, length);
        rest_.remove_prefix(length);
    }
    state_ = afterText_;
    return {.kind = TokenKind::text, .text = std::string(trimBlanks(text))};
}

Token Lexer::lexExpression()
{
    skipSpace();
    if (rest_.empty()) return {};
    if (Token number = takeNumber(); number.kind != TokenKind::end) return number;
    if (rest_[0] == '(') enterText(State::expression);
    return take(hasAnyOfAt(rest_, 0, "(),}+-*/") ? TokenKind::sign : TokenKind::invalid, 1);
}

Token Lexer::lexInterfaceKey()
{
    while (skipLineEnd()) continue;
    if (rest_.empty()) return {};
    state_ = State::initial;
    const std::size_t begin = endOfRun(rest_, 0, isBlank), end = endOfRun(rest_, begin, isAlphanumeric);
    Token word{.kind = TokenKind::text, .text = std::string(rest_.substr(begin, end - begin))};
    rest_.remove_prefix(end);
    return word;
}

Token Lexer::take(TokenKind kind, std::size_t length)
{
    Token token{kind, rest_.substr(0, length)};
    rest_.remove_prefix(length);
    return token;
}

// Returns a token of the kind `end` if there is no number. Parses integers with 64 bits, so that -1 and 4294967295
// result in the same u32.
Token Lexer::takeNumber()
{
    const auto takeInteger = [&](std::size_t length, int base) {
        Token token = take(TokenKind::integer, length);
        token.integer = std::strtoll(std::string(token.spelling).c_str(), nullptr, base);
        token.number = static_cast<double>(token.integer);
        return token;
    };
    if (rest_[0] == '0' && hasAnyOfAt(rest_, 1, "xX"))
        if (const std::size_t end = endOfRun(rest_, 2, isHexDigit); end > 2) return takeInteger(end, 16);

    const std::size_t firstDigit = rest_[0] == '-' ? 1 : 0, endOfInteger = endOfRun(rest_, firstDigit, isDigit);
    if (endOfInteger == firstDigit) return {};
    std::size_t end = endOfInteger;
    if (hasAnyOfAt(rest_, end, ".")) end = endOfRun(rest_, end + 1, isDigit);
    if (hasAnyOfAt(rest_, end, "eE")) {
        const std::size_t exponent = end + (hasAnyOfAt(rest_, end + 1, "+-") ? 2 : 1);
        if (const std::size_t behind = endOfRun(rest_, exponent, isDigit); behind > exponent) end = behind;
    }
    if (end == endOfInteger) return takeInteger(end, 10);
    Token token = take(TokenKind::real, end);
    token.number = parseDouble(std::string(token.spelling));
    return token;
}

// Accepts LF and CR LF, because the files come from different systems.
bool Lexer::skipLineEnd()
{
    const std::size_t length = rest_.starts_with('\n') ? 1 : rest_.starts_with("\r\n") ? 2 : 0;
    if (length == 0) return false;
    rest_.remove_prefix(length);
    ++line_;
    return true;
}

void Lexer::skipSpace()
{
    do rest_.remove_prefix(endOfRun(rest_, 0, isBlank));
    while (skipLineEnd());
}

void Lexer::enterText(State afterwards)
{
    state_ = State::insideText;
    afterText_ = afterwards;
}

} // namespace camerafile
