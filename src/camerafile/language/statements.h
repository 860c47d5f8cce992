// The statements of a section or an interface action, in one table for parser and writer. A row has a keyword, the
// attributes that the statement stands for, and its form, which knows how to read it and how to write it.
#pragma once

#include "camerafile/description/interface_info.h"
#include "camerafile/language/text_writer.h"
#include "camerafile/language/token_reader.h"

namespace camerafile {

struct Block;
struct Statement;

struct SectionInput {
    TokenReader& in; // behind the keyword
    InterfaceInfo& section;
    u32 tapStatements = 0; // so far
};

struct SectionOutput {
    TextWriter& out;
    const InterfaceInfo& section;
};

struct Form {
    void (*read)(SectionInput&, const Statement&);
    void (*write)(const SectionOutput&, const Statement&); // nothing without the values; null if it is only read
};

struct Statement {
    std::string_view keyword; // as it is written
    const Form& form;
    u32 id = 0;
    const Words* words = nullptr;
    u32 secondId = 0;
    const Block* block = nullptr;
};

struct Block {
    std::span<const Statement> statements; // in the order in which they are written
    BlockSyntax syntax;

    // Boards have some attributes of blocks that aren't theirs, so most blocks hang on one that tells. A block
    // that was read is written without it too.
    bool (*isWritten)(const InterfaceInfo&) = nullptr;
};

extern const Block sectionStatements;

void readBlock(SectionInput& input, const Block& block, const BlockSyntax& syntax); // with its braces
void writeStatements(const SectionOutput& output, const Block& block);

} // namespace camerafile
