#include "runtime/escape_codes.h"

#include <cstdlib>

std::string convertEscapeCodes(std::string_view text)
{
    std::string bytes;
    for (std::size_t i = 0; i < text.size(); ++i) {
        if (text[i] != '\\') {
            bytes += text[i];
            continue;
        }
        if (++i == text.size()) break;
        switch (text[i]) {
        case 'r': bytes += '\r'; break;
        case 'n': bytes += '\n'; break;
        case '(':
        case ')':
        case '\\': bytes += text[i]; break;
        case 'x':
            if (text.size() - i <= 2) return bytes;
            bytes += static_cast<char>(std::strtol(std::string(text.substr(i + 1, 2)).c_str(), nullptr, 16));
            i += 2;
            break;
        }
    }
    return bytes;
}
