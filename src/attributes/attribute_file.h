// The settings of a board and of one of its units in a text file: a block for each, which begins with the number of its
// attributes and has a line for each of them, the id and the value.
#pragma once

#include <string>

#include "attributes/attribute_owner.h"

// The file's text has every attribute, as zero where the unit's state refuses the read. Only the text needs the board,
// not the file.
std::string attributeFileText(const AttributeOwner& board, const AttributeOwner& unit);
void writeAttributeFile(const std::string& path, const std::string& text, Status& status);

// Sets every attribute that takes its value; the others keep theirs without an error. An id that the owner lacks is
// GRABIX_ERROR_INVALID_ATTRIBUTE, and the reading goes on; it ends where the text is damaged.
void takeAttributeFileText(std::string_view text, AttributeOwner& board, AttributeOwner& unit, Status& status);

// A few attributes are no settings and must not be taken over from a file or from another board: the addresses of
// buffers, which belong to one process and unit, and a second name that would overwrite another setting.
bool canBeTakenOver(u32 id);
