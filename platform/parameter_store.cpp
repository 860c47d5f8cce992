#include "platform/parameter_store.h"

#include <cerrno>
#include <charconv>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <map>
#include <string_view>

#include "platform/file.h"
#include "platform/types.h"

namespace {

// name=value, those of a subkey below its [subkey].
using Parameters = std::map<std::string, std::map<std::string, std::string>>;

// Control characters and what has a meaning in the file stand as % and two hexadecimal digits.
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
    if (const char* named = std::getenv("GRABIX_PARAMETERS"); named && *named) return named;
    if (const char* folder = std::getenv("XDG_CONFIG_HOME"); folder && *folder == '/')
        return std::string(folder) + "/grabix/parameters";
    const char* home = std::getenv("HOME");
    return home && *home ? std::string(home) + "/.config/grabix/parameters" : std::string();
}

Parameters load(const std::string& path)
{
    Parameters parameters;
    std::string subkey;
    std::ifstream file(path);
    for (std::string text; std::getline(file, text);) {
        const std::string_view line = text;
        const auto equals = line.find('=');
        if (line.starts_with('[') && line.ends_with(']'))
            subkey = unescape(line.substr(1, line.size() - 2));
        else if (equals != std::string_view::npos)
            parameters[subkey][unescape(line.substr(0, equals))] = unescape(line.substr(equals + 1));
    }
    return parameters;
}

std::string format(const Parameters& parameters)
{
    std::string text; // the parameters without a subkey come first, for the empty name does
    for (const auto& [subkey, values] : parameters) {
        if (!subkey.empty()) text += "[" + escape(subkey) + "]\n";
        for (const auto& [name, value] : values) text += escape(name) + "=" + escape(value) + "\n";
    }
    return text;
}

template <class Change>
bool change(Change apply)
{
    const std::string path = storePath();
    if (path.empty()) return false;
    std::error_code ignored; // without its folder the lock can't be made
    std::filesystem::create_directories(std::filesystem::path(path).parent_path(), ignored);
    const FileLock lock(path + ".lock");
    if (!lock) return false;
    // A file that is there and can't be read would lose what it holds.
    if (!std::ifstream(path) && std::filesystem::exists(path, ignored)) return false;
    Parameters parameters = load(path);
    apply(parameters);
    return replaceFile(path, format(parameters)) == FileResult::done;
}

} // namespace

std::optional<std::string> readParameter(const std::string& subkey, const std::string& name)
{
    const Parameters parameters = load(storePath());
    const auto values = parameters.find(subkey);
    if (values == parameters.end()) return std::nullopt;
    const auto value = values->second.find(name);
    return value == values->second.end() ? std::nullopt : std::optional(value->second);
}

bool writeParameter(const std::string& subkey, const std::string& name, const std::string& value)
{
    return change([&](Parameters& parameters) { parameters[subkey][name] = value; });
}

bool deleteParameters(const std::string& subkey)
{
    return change([&](Parameters& parameters) { parameters.erase(subkey); });
}
