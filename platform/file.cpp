#include "platform/file.h"

#include <cstdio>
#include <memory>

std::optional<std::string> readFile(const std::string& path)
{
    const std::unique_ptr<std::FILE, int (*)(std::FILE*)> file(std::fopen(path.c_str(), "re"), std::fclose);
    if (!file) return std::nullopt;
    std::string text;
    char part[4096];
    while (const std::size_t count = std::fread(part, 1, sizeof part, file.get())) text.append(part, count);
    if (std::ferror(file.get())) return std::nullopt;
    return text;
}
