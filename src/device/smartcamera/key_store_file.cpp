#include "device/smartcamera/key_store_file.h"

#include <algorithm>

#include "platform/file.h"
#include "platform/text.h"

namespace {

// Removes the text up to the first separator from `text`, and returns it without the separator.
std::string_view takeUntil(std::string_view& text, std::string_view separators)
{
    const std::string_view taken = text.substr(0, text.find_first_of(separators));
    text.remove_prefix(std::min(taken.size() + 1, text.size()));
    return taken;
}

std::string trim(std::string_view text)
{
    constexpr std::string_view padding = " \""; // Compatibility: tabs aren't removed
    const std::size_t first = text.find_first_not_of(padding);
    if (first == text.npos) return {};
    return std::string(text.substr(first, text.find_last_not_of(padding) + 1 - first));
}

} // namespace

std::optional<KeyStoreFile> KeyStoreFile::load(const std::string& path)
{
    const std::optional<std::string> content = readFile(path);
    if (!content) return {};
    KeyStoreFile file;
    for (std::string_view text = *content; !text.empty();) {
        std::string_view line = takeUntil(text, "\n");
        std::string key = trim(takeUntil(line, "=\r"));
        std::string value = trim(takeUntil(line, "=\r"));
        if (key.empty()) continue;
        // Compatibility: a line without a value begins a section, even if it has an equals sign.
        if (value.empty())
            file.sections_.push_back({std::move(key)});
        else if (file.sections_.empty())
            return {};
        else
            file.sections_.back().items.push_back({std::move(key), std::move(value)});
    }
    return file;
}

std::string KeyStoreFile::getValue(std::string_view section, std::string_view key) const
{
    for (const KeyStoreSection& candidate : sections_) {
        if (!equalsIgnoringCase(candidate.name, section)) continue;
        for (const KeyStoreItem& item : candidate.items)
            if (equalsIgnoringCase(item.key, key)) return item.value;
    }
    return {};
}
