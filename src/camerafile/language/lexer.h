// Splits the text of a camera file into tokens. The meaning of a character depends on the state of the lexer. After
// some keywords, such as Name, the lexer itself expects a free text in parentheses. Before an expression or the key of
// an interface action, the parser must change the state.
#pragma once

#include <string>
#include <string_view>

#include "platform/types.h"

namespace camerafile {

enum class TokenKind {
    end,
    word, // a keyword or an unknown word
    sign, // one of ( ) { } , and the operators + - * /
    integer,
    real,
    text,    // a free text, or the key of an interface action
    invalid, // an unexpected character in an expression or before a free text; elsewhere it is skipped
};

struct Token {
    TokenKind kind = TokenKind::end;
    std::string_view spelling; // as written in the file; not used for the kind `text`
    i64 integer = 0;
    double number = 0; // also set for an integer
    std::string text;  // only used for the kind `text`

    bool is(std::string_view wordOrSign) const; // ignores case
};

class Lexer {
public:
    explicit Lexer(std::string_view text) : rest_(text) {} // `text` must outlive the lexer and its tokens

    Token lex();
    u32 line() const { return line_; } // the line in which the last token ended

    void enterExpressionMode(const Token& first); // `first` has already been lexed, and begins the expression
    void leaveExpressionMode() { state_ = State::initial; }
    void enterInterfaceKeyMode() { state_ = State::interfaceKey; } // the next token is the key of an interface action

private:
    enum class State { initial, beforeText, insideText, expression, interfaceKey };

    Token lexInitial();
    Token lexBeforeText();
    Token lexInsideText();
    Token lexExpression();
    Token lexInterfaceKey();

    Token take(TokenKind kind, std::size_t length);
    Token takeNumber();
    bool skipLineEnd();
    void skipSpace();
    void enterText(State afterwards);

    std::string_view rest_;
    u32 line_ = 1;
    State state_ = State::initial;
    State afterText_ = State::initial;
};

inline constexpr std::string_view blanks = " \t";

// Removes the blanks at both ends, as the lexer does with free texts.
std::string_view trimBlanks(std::string_view text);

} // namespace camerafile
