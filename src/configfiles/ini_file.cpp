#include "configfiles/ini_file.h"

#include <algorithm>

#include "platform/text.h"

namespace {

constexpr std::string_view fieldEnds = "=\r\n", lineEnds = "\r\n", emptyValue = "\"\"";

// Removes the beginning of the text, up to and including the first character that is in `ends`. Returns the removed
// part without this character.
std::string_view takeUpTo(std::string_view& text, std::string_view ends)
{
    const std::string_view front = text.substr(0, text.find_first_of(ends));
    text.remove_prefix(std::min(front.size() + 1, text.size()));
    return front;
}

std::string_view trimIniText(std::string_view text)
{
    constexpr std::string_view blanks = " \"";
    text.remove_prefix(std::min(text.find_first_not_of(blanks), text.size()));
    return text.substr(0, text.find_last_not_of(blanks) + 1);
}

// Returns the text that is written for a value: only its first line, and "" if the value is empty. Without the
// quotation marks, the line would begin a section when the file is read.
std::string_view writtenForm(std::string_view value)
{
    const std::string_view line = value.substr(0, value.find_first_of(lineEnds));
    return trimIniText(takeUpTo(value, fieldEnds)).empty() ? emptyValue : line;
}

} // namespace

IniFile IniFile::read(std::string_view text, Status& status)
{
    IniFile file;
    while (!text.empty() && status.ok()) {
        std::string_view line = takeUpTo(text, "\n");
        const std::string key(trimIniText(takeUpTo(line, fieldEnds)));
        const std::string_view written = takeUpTo(line, fieldEnds), value = trimIniText(written);
        if (key.empty()) continue;
        // Compatibility: a value ends before the next equals sign, and each line without a value begins a section.
        if (value.empty() && written.find(emptyValue) == std::string_view::npos)
            file.sections_.push_back({key});
        else if (file.sections_.empty())
            status.fail(GRABIX_ERROR_CAMERA_FILE_CORRUPT);
        else
            file.sections_.back().entries.push_back({key, std::string(value)});
    }
    return file;
}

std::string IniFile::write() const
{
    std::string text;
    for (const auto& [name, entries] : sections_) {
        text += name + "\n";
        for (const auto& [key, value] : entries) text.append(key).append(" = ").append(writtenForm(value)).append("\n");
        text += "\n";
    }
    return text;
}

bool IniFile::preservesValue(std::string_view value)
{
    return value.find_first_of(fieldEnds) == value.npos && trimIniText(value) == value;
}

std::optional<IniFile::Place> IniFile::find(std::string_view section, std::string_view key) const
{
    for (std::size_t s = 0; s < sections_.size(); ++s) {
        if (!equalsIgnoringCase(sections_[s].name, section)) continue;
        for (std::size_t e = 0; e < sections_[s].entries.size(); ++e)
            if (equalsIgnoringCase(sections_[s].entries[e].key, key)) return Place{s, e};
    }
    return std::nullopt;
}

std::optional<std::string> IniFile::findValue(std::string_view section, std::string_view key) const
{
    const std::optional<Place> place = find(section, key);
    if (!place) return std::nullopt;
    return sections_[place->section].entries[place->entry].value;
}

std::string IniFile::getValue(std::string_view section, std::string_view key, Status& status) const
{
    const std::optional<std::string> value = findValue(section, key);
    if (!value) status.fail(GRABIX_ERROR_CAMERA_FILE_CORRUPT);
    return value.value_or("");
}

void IniFile::setValue(std::string_view section, std::string_view key, std::string value)
{
    if (const std::optional<Place> place = find(section, key)) {
        sections_[place->section].entries[place->entry].value = std::move(value);
        return;
    }
    auto home =
        std::ranges::find_if(sections_, [&](const IniSection& each) { return equalsIgnoringCase(each.name, section); });
    if (home == sections_.end()) home = sections_.insert(home, {std::string(section)});
    home->entries.push_back({std::string(key), std::move(value)});
}

void IniFile::removeKey(std::string_view section, std::string_view key)
{
    const std::optional<Place> place = find(section, key);
    if (!place) return;
    std::vector<IniEntry>& entries = sections_[place->section].entries;
    entries.erase(entries.begin() + place->entry);
    if (entries.empty()) sections_.erase(sections_.begin() + place->section);
}
