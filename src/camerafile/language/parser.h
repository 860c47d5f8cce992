// Parses the text of a camera file. Case doesn't matter in keywords. Numbers have a decimal point in all locales.
#pragma once

#include <string_view>

#include "camerafile/description/document.h"

namespace camerafile {

enum class ParseMode {
    whole,
    // Checks the syntax of the whole text, but keeps only the version, the type, the four texts of the header, and the
    // keys of the sections. The number of taps isn't checked.
    headerOnly,
};

struct ParseResult {
    bool accepted = true;

    // Begins with the line, as in "line 3: ...", and has at most 511 characters. It is empty if the file was rejected
    // because it has too many entries (see maxEntries) or too many generic interface actions.
    std::string message;

    // If true, the text wasn't accepted because there wasn't enough memory. The text itself may be correct.
    bool outOfMemory = false;
};

// `document` must be new. Parsing ends at the first mistake, and the document keeps what was read before it.
ParseResult parseCameraFile(CameraFileDocument& document, std::string_view text, ParseMode mode = ParseMode::whole);

} // namespace camerafile
