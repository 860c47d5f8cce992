// The statements of a section or an interface action. The parser and the writer use the same table. A row has the
// keyword, the attributes that the statement sets, and a `Form`, which reads and writes the statement.
#pragma once

#include "camerafile/description/interface_info.h"
#include "camerafile/language/text_writer.h"
#include "camerafile/language/token_reader.h"

namespace camerafile {

struct Block;
struct Statement;

struct SectionInput {
    TokenReader& in; // continues after the keyword of the statement
    InterfaceInfo& section;
    u32 tapStatements = 0; // the number of `Tap` statements that have been read
};

struct SectionOutput {
    TextWriter& out;
    const InterfaceInfo& section;
};

struct Form {
    void (*read)(SectionInput&, const Statement&);

    // Writes nothing if the section doesn't contain the value. Is nullptr if the statement is only read.
    void (*write)(const SectionOutput&, const Statement&);
};

struct Statement {
    std::string_view keyword; // the writer uses this spelling; the parser ignores case
    const Form& form;
    u32 id = 0;                   // the attribute
    const Words* words = nullptr; // the words that the statement accepts, if the form needs them
    u32 secondId = 0;             // the second attribute, if the form has two
    const Block* block = nullptr; // the statements inside of this one
};

struct Block {
    std::span<const Statement> statements; // in the order in which they are written
    BlockSyntax syntax;

    // Returns whether the section has the typical attributes of the block. The others aren't enough, because boards
    // without the block can have them too. If this returns false, the block is only written if it was read from the
    // file.
    bool (*applies)(const InterfaceInfo&) = nullptr;
};

extern const Block sectionStatements;

void readBlock(SectionInput& input, const Block& block, const BlockSyntax& syntax); // including its braces
void writeStatements(const SectionOutput& output, const Block& block);

} // namespace camerafile
