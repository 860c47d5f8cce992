// Reads the text of a camera file. Keywords count in any case, and numbers have a decimal point in any locale.
#pragma once

#include <string_view>

#include "camerafile/description/document.h"

namespace camerafile {

enum class ParseMode {
    whole,
    headerOnly, // reads and checks as much, but keeps only the version, the type, the four texts and the sections' keys
};

struct ParseResult {
    bool accepted = true;
    std::string message;      // "line 3: ...", at most 511 characters; empty for a file too long or too deep to follow
    bool outOfMemory = false; // then nothing need be wrong with the text
};

// Into a new document. The first mistake ends the reading, and the document keeps what came before it.
ParseResult parseCameraFile(CameraFileDocument& document, std::string_view text, ParseMode mode = ParseMode::whole);

} // namespace camerafile
