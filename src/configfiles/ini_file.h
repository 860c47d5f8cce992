// A text of section lines and lines "key = value", as interface files and old-style camera files are. Names are
// compared without regard to case; one that stands twice is kept twice, and the first counts. There are no comments: a
// line without a value opens a section, and the brackets are part of its name.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "runtime/status.h"

class IniFile {
public:
    // A key before the first section is GRABIX_ERROR_CAMERA_FILE_CORRUPT.
    static IniFile read(std::string_view text, Status& status);
    std::string write() const;

    // Whether a value is read as it was set: not one with a line end or =, nor with a blank or a quote at an end.
    static bool givesBack(std::string_view value);

    std::optional<std::string> findValue(std::string_view section, std::string_view key) const;

    // The same for a key that must be there: else empty, with GRABIX_ERROR_CAMERA_FILE_CORRUPT.
    std::string getValue(std::string_view section, std::string_view key, Status& status) const;

    // A new key goes to the end of its section, a new section to the end of the file.
    void setValue(std::string_view section, std::string_view key, std::string value);

    // A section goes with its last key.
    void removeKey(std::string_view section, std::string_view key);

private:
    struct IniEntry {
        std::string key, value;
    };
    struct IniSection {
        std::string name;
        std::vector<IniEntry> entries;
    };
    struct Place {
        std::size_t section, entry;
    };
    std::optional<Place> find(std::string_view section, std::string_view key) const;

    std::vector<IniSection> sections_;
};
