// The format of interface files and of old-style camera files: sections that contain lines "key = value". Each line
// without a value begins a section, and the brackets are part of the section's name. There are no comments. Case
// doesn't matter in the names of sections and keys.
//
// Sections with the same name count as one section. If it contains a key twice, the first one counts, but both stay in
// the file.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "runtime/status.h"

class IniFile {
public:
    // Fails with GRABIX_ERROR_CAMERA_FILE_CORRUPT if there is a key before the first section.
    static IniFile read(std::string_view text, Status& status);
    std::string write() const;

    // Returns whether a value can be written and read back without a change. It must not contain a line end or an
    // equals sign, and must not begin or end with a blank or a quotation mark.
    static bool preservesValue(std::string_view value);

    std::optional<std::string> findValue(std::string_view section, std::string_view key) const;

    // Like findValue(), for a key that must exist. If it doesn't, returns an empty text and fails with
    // GRABIX_ERROR_CAMERA_FILE_CORRUPT.
    std::string getValue(std::string_view section, std::string_view key, Status& status) const;

    // Adds a new key at the end of its section, and a new section at the end of the file.
    void setValue(std::string_view section, std::string_view key, std::string value);

    // Also removes the section if this was its last key.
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
