#include "platform/parameter_store.h"

#include <algorithm>
#include <cerrno>
#include <charconv>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <string_view>
#include <vector>

#include "platform/file.h"
#include "platform/types.h"

namespace {

// A line of the file. Parameters are lines name=value. Those of a subkey follow a line [subkey]. All other lines are
// ignored, but stay in the file. Lines may end with CR LF.
struct Line {
    std::string text;
    std::string subkey;              // the subkey that the line belongs to or begins
    std::optional<std::string> name; // the name of the parameter, if the line contains one
};
using Lines = std::vector<Line>;

// Replaces control characters, and characters that have a meaning in the file, by % and two hexadecimal digits.
std::string escape(std::string_view text)
{
    std::string escaped;
    for (const char c : text) {
        const u8 byte = c;
        if (byte < ' ' || std::string_view("%=[]").find(c) != std::string_view::npos) {
            char code[4];
            std::snprintf(code, sizeof code, "%%%02X", byte);
            escaped += code;
        } else {
            escaped += c;
        }
    }
    return escaped;
}

std::string unescape(std::string_view escaped)
{
    std::string text;
    while (!escaped.empty()) {
        u8 byte = 0;
        if (escaped[0] == '%' && escaped.size() > 2 &&
            std::from_chars(&escaped[1], &escaped[1] + 2, byte, 16).ptr == &escaped[1] + 2) {
            text += static_cast<char>(byte);
            escaped.remove_prefix(3);
        } else {
            text += escaped[0];
            escaped.remove_prefix(1);
        }
    }
    return text;
}

std::string storePath()
{
    if (const char* fileFromEnvironment = std::getenv("GRABIX_PARAMETERS"); fileFromEnvironment && *fileFromEnvironment)
        return fileFromEnvironment;
    if (const char* folder = std::getenv("XDG_CONFIG_HOME"); folder && *folder == '/')
        return std::string(folder) + "/grabix/parameters";
    const char* home = std::getenv("HOME");
    return home && *home ? std::string(home) + "/.config/grabix/parameters" : std::string();
}

// Returns the lines of the file. There are none if the file doesn't exist. Returns nothing if the file can't be read.
std::optional<Lines> load(const std::string& path)
{
    const std::optional<std::string> contents = readFile(path);
    if (!contents) return errno == ENOENT ? std::optional(Lines()) : std::nullopt;
    Lines lines;
    std::string subkey;
    for (std::string_view rest = *contents; !rest.empty();) {
        std::string_view text = rest.substr(0, rest.find('\n'));
        rest.remove_prefix(std::min(text.size() + 1, rest.size()));
        if (text.ends_with('\r')) text.remove_suffix(1);
        std::optional<std::string> name;
        if (text.starts_with('[') && text.ends_with(']'))
            subkey = unescape(text.substr(1, text.size() - 2));
        else if (const auto equals = text.find('='); equals != std::string_view::npos)
            name = unescape(text.substr(0, equals));
        lines.push_back({std::string(text), subkey, name});
    }
    return lines;
}

// If a parameter appears several times, the last line counts.
Line* findValue(Lines& lines, const std::string& subkey, const std::string& name)
{
    const auto found = std::find_if(lines.rbegin(), lines.rend(),
                                    [&](const Line& line) { return line.subkey == subkey && line.name == name; });
    return found == lines.rend() ? nullptr : &*found;
}

// Adds an empty line at the end of a subkey, and creates the subkey if it doesn't exist. If `subkey` is empty, the line
// is added before the first subkey.
Line& addLine(Lines& lines, const std::string& subkey)
{
    const auto last =
        std::find_if(lines.rbegin(), lines.rend(), [&](const Line& line) { return line.subkey == subkey; });
    if (last != lines.rend() || subkey.empty()) return *lines.emplace(last.base());
    lines.push_back({"[" + escape(subkey) + "]"});
    return lines.emplace_back();
}

template <class Change>
bool updateStore(Change apply)
{
    const std::string path = storePath();
    if (path.empty()) return false;
    std::error_code ignored; // if this fails, creating the lock fails too
    std::filesystem::create_directories(std::filesystem::path(path).parent_path(), ignored);
    const FileLock lock(path + ".lock");
    if (!lock) return false;
    std::optional<Lines> lines = load(path);
    if (!lines) return false;
    apply(*lines);
    std::string text;
    for (const Line& line : *lines) text += line.text + "\n";
    return replaceFile(path, text) == FileResult::done;
}

} // namespace

std::optional<std::string> readParameter(const std::string& subkey, const std::string& name)
{
    bool ignored;
    return readParameter(subkey, name, ignored);
}

std::optional<std::string> readParameter(const std::string& subkey, const std::string& name, bool& isReadable)
{
    std::optional<Lines> lines = load(storePath());
    isReadable = lines.has_value();
    const Line* const line = lines ? findValue(*lines, subkey, name) : nullptr;
    return line ? std::optional(unescape(line->text.substr(line->text.find('=') + 1))) : std::nullopt;
}

bool writeParameter(const std::string& subkey, const std::string& name, const std::string& value)
{
    return updateStore([&](Lines& lines) {
        Line* const found = findValue(lines, subkey, name);
        (found ? *found : addLine(lines, subkey)).text = escape(name) + "=" + escape(value);
    });
}

bool deleteParameters(const std::string& subkey)
{
    return updateStore(
        [&](Lines& lines) { std::erase_if(lines, [&](const Line& line) { return line.subkey == subkey; }); });
}

std::optional<std::string> defaultCameraFolder()
{
    std::error_code error;
    const std::filesystem::path store = std::filesystem::absolute(storePath(), error);
    if (error) return std::nullopt;
    const char* const fileFromEnvironment = std::getenv("GRABIX_PARAMETERS");
    return fileFromEnvironment && *fileFromEnvironment ? store.string() + ".cameras"
                                                       : (store.parent_path() / "cameras").string();
}
