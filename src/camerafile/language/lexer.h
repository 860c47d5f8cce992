// Cuts the text of a camera file into tokens. What a character means depends on what came before: behind some keywords
// a free text follows in parentheses, and the parser announces expressions and the keys of interface actions.
#pragma once

#include <string>
#include <string_view>

#include "platform/types.h"

namespace camerafile {

enum class TokenKind {
    end,
    word, // a keyword or not
    sign,
    integer,
    real,
    text,
    invalid, // a character that has no place in an expression, or where a free text should open
};

struct Token {
    TokenKind kind = TokenKind::end;
    std::string_view spelling; // as in the file, for all but a text
    i64 integer = 0;
    double number = 0; // of an integer too
    std::string text;

    bool is(std::string_view wordOrSign) const; // in any case
};

class Lexer {
public:
    explicit Lexer(std::string_view text) : rest_(text) {} // which must outlive the lexer and its tokens

    Token lex();
    u32 line() const { return line_; } // where the last token ended

    void enterExpressionMode(const Token& pending); // the token that the parser has read ahead
    void leaveExpressionMode() { state_ = State::initial; }
    void enterFreeForm() { state_ = State::freeForm; } // for one token

private:
    enum class State { initial, freeText, rawText, expression, freeForm };

    Token lexInitial();
    Token lexFreeText();
    Token lexRawText();
    Token lexExpression();
    Token lexFreeForm();

    Token take(TokenKind kind, std::size_t length);
    Token takeNumber(); // of the kind `end` where none begins
    bool skipLineEnd();
    void skipSpace();
    void beginRawText(State afterwards);

    std::string_view rest_;
    u32 line_ = 1;
    State state_ = State::initial;
    State afterRawText_ = State::initial;
};

inline constexpr std::string_view blanks = " \t";
std::string_view trimBlanks(std::string_view text); // as a free text loses them at both ends

} // namespace camerafile
