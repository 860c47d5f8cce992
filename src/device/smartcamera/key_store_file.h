// The text form of light-head files: lines of key=value, under lines that name a section. Names are compared without
// regard to case, and of two values with the same section and key the first counts.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

struct KeyStoreItem {
    std::string key, value; // neither is empty
};

struct KeyStoreSection {
    std::string name; // with its brackets
    std::vector<KeyStoreItem> items;
};

class KeyStoreFile {
public:
    // None for a file that can't be read, or that has a value before its first section.
    static std::optional<KeyStoreFile> load(const std::string& path);

    const std::vector<KeyStoreSection>& sections() const { return sections_; }

    // Empty when there is none.
    std::string getValue(std::string_view section, std::string_view key) const;

private:
    std::vector<KeyStoreSection> sections_;
};
