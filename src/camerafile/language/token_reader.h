// Reads the values and blocks that all parts of a camera file consist of, and reports mistakes. Each token is read as
// late as possible, so that the lexer's line is the right one for an error message.
#pragma once

#include <optional>
#include <vector>

#include "camerafile/language/lexer.h"
#include "camerafile/language/words.h"

namespace camerafile {

// Both are caught by parseCameraFile().
struct ParseError {
    std::string message;
};
struct TooManyEntries {};

// Throws a ParseError with the message, in which `insertion` replaces the %s.
[[noreturn]] void reject(std::string_view message, std::string_view insertion = {});

// Rounds toward zero and returns the low 32 bits, so -5.0 has the same result as the integer -5.
u32 truncateToU32(double number);

// The parser counts entries, to limit its recursion and the length of blocks and lists. Each statement or list element
// adds one or more entries. At the end of a block or list, the entries in it are subtracted again. A camera attribute
// counts as `entriesPerAttribute` until it ends. If there are more than `maxEntries` at a time, the file is rejected.
inline constexpr u32 maxEntries = 10000, entriesPerAttribute = 13;

struct BlockSyntax {
    const char* unknownWord = nullptr; // the message for an unknown word instead of a statement
    Expectation first = openBrace;     // the messages if the block doesn't begin with a statement
    Expectation end = closeBrace;      // the messages if neither a statement nor a closing brace follows a statement
    bool mayBeEmpty = false;
    bool countsEntries = true;
};

class TokenReader {
public:
    explicit TokenReader(std::string_view text) : lexer_(text) {}

    Lexer& lexer() { return lexer_; }

    // ---- Tokens ---------------------------------------------------------------------------------------------------
    const Token& peek();
    Token take();
    bool accept(std::string_view wordOrSign); // returns false if the next token is another one
    void expect(std::string_view wordOrSign, const Expectation& expectation);

    // Throws a ParseError with the message of `expectation` that fits the next token.
    [[noreturn]] void rejectNextToken(const Expectation& expectation);

    // Throws a ParseError if the next token is a word that isn't a keyword.
    void rejectUnknownWord(const char* message);

    u32 integer();
    double number();
    std::string text(const Expectation& expectation);
    std::optional<u32> acceptWord(const Words& words);
    u32 word(const Words& words);

    // ---- Values in parentheses ------------------------------------------------------------------------------------
    void open() { expect("(", openParenthesis); }
    void close() { expect(")", closeParenthesis); }
    void separator() { expect(",", comma); }

    u32 integerValue();
    double numberValue();
    std::string textValue(const Expectation& expectation = openParenthesis);
    u32 wordValue(const Words& words);
    std::vector<u32> integerListValue();

    // ---- Blocks ---------------------------------------------------------------------------------------------------
    // Adds entries (see maxEntries), and subtracts them again when it is destroyed.
    class OpenEntries {
    public:
        explicit OpenEntries(TokenReader& reader) : reader_(reader), before_(reader.entries_) {}
        ~OpenEntries() { reader_.entries_ = before_; }
        void add(u32 entries);

    private:
        TokenReader& reader_;
        const u32 before_;
    };

    // Reads a block in braces. `statement` reads one statement, or returns false if none begins at the next token.
    // block() returns false if the block is empty.
    template <class Statement>
    bool block(const BlockSyntax& syntax, Statement statement)
    {
        expect("{", openBrace);
        if (syntax.mayBeEmpty && accept("}")) return false;
        OpenEntries entries(*this);
        bool any = false;
        for (; statement(); any = true)
            if (syntax.countsEntries) entries.add(1);
        if (syntax.unknownWord) rejectUnknownWord(syntax.unknownWord);
        if (!any) rejectNextToken(syntax.first);
        expect("}", syntax.end);
        return true;
    }

private:
    template <class Content>
    auto inParentheses(Content content);

    Lexer lexer_;
    std::optional<Token> next_;
    u32 entries_ = 0;
};

} // namespace camerafile
