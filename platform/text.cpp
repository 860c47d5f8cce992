#include "platform/text.h"

#include <iconv.h>

#include <algorithm>
#include <cerrno>
#include <clocale>
#include <cstdlib>
#include <memory>

namespace {

constexpr wchar_t replacement = 0xFFFD;

char lowerCase(char c)
{
    return c >= 'A' && c <= 'Z' ? static_cast<char>(c - 'A' + 'a') : c;
}

bool isCharacter(u32 code)
{
    return code <= 0x10FFFF && (code < 0xD800 || code > 0xDFFF);
}

// Decodes and removes the first character. If it is invalid, returns U+FFFD, and stops before the first byte that can't
// continue the character.
wchar_t takeCharacter(std::string_view& utf8)
{
    const auto first = static_cast<u8>(utf8[0]);
    utf8.remove_prefix(1);
    if (first < 0x80) return first;
    if (first < 0xC2 || first > 0xF4) return replacement;
    const u32 following = first >= 0xF0 ? 3 : first >= 0xE0 ? 2 : 1;
    u32 code = first & (0x3F >> following);
    for (u32 i = 0; i < following; ++i) {
        if (utf8.empty() || (utf8[0] & 0xC0) != 0x80) return replacement;
        code = code << 6 | (utf8[0] & 0x3F);
        utf8.remove_prefix(1);
    }
    constexpr u32 smallest[] = {0x80, 0x800, 0x10000};
    return code >= smallest[following - 1] && isCharacter(code) ? static_cast<wchar_t>(code) : replacement;
}

std::string encodingName(u32 codePage)
{
    if (codePage == 20127) return "ASCII";
    if (codePage > 28590 && codePage <= 28605) return "ISO-8859-" + std::to_string(codePage - 28590);
    return "CP" + std::to_string(codePage);
}

} // namespace

std::string toUtf8(std::wstring_view text)
{
    std::string utf8;
    for (const wchar_t c : text) {
        const u32 code = isCharacter(static_cast<u32>(c)) ? c : replacement;
        if (code < 0x80) {
            utf8 += static_cast<char>(code);
            continue;
        }
        const u32 following = code < 0x800 ? 1 : code < 0x10000 ? 2 : 3;
        constexpr u32 first[] = {0, 0xC0, 0xE0, 0xF0};
        utf8 += static_cast<char>(first[following] | code >> 6 * following);
        for (u32 i = following; i-- > 0;) utf8 += static_cast<char>(0x80 | (code >> 6 * i & 0x3F));
    }
    return utf8;
}

std::wstring toWide(std::string_view utf8)
{
    std::wstring text;
    while (!utf8.empty()) text += takeCharacter(utf8);
    return text;
}

std::string toCodePage(std::wstring_view text, u32 codePage)
{
    const iconv_t none = reinterpret_cast<iconv_t>(-1);
    const iconv_t opened = codePage <= 3 ? none : iconv_open(encodingName(codePage).c_str(), "WCHAR_T");
    if (opened == none) return toUtf8(text);
    const std::unique_ptr<void, int (*)(iconv_t)> converter(opened, iconv_close);

    std::string converted;
    std::wstring source(text);
    char* from = reinterpret_cast<char*>(source.data());
    std::size_t left = source.size() * sizeof(wchar_t);
    while (left > 0) {
        char part[256];
        char* to = part;
        std::size_t room = sizeof part;
        const std::size_t result = iconv(converter.get(), &from, &left, &to, &room);
        converted.append(part, to);
        if (result != std::size_t(-1) || errno == E2BIG) continue;
        wchar_t& unknown = *reinterpret_cast<wchar_t*>(from);
        if (unknown == L'?') break;
        unknown = L'?';
    }
    return converted;
}

std::string toLowerCase(std::string_view text)
{
    std::string lower(text);
    std::ranges::transform(lower, lower.begin(), lowerCase);
    return lower;
}

bool equalsIgnoringCase(std::string_view a, std::string_view b)
{
    return std::ranges::equal(a, b, {}, lowerCase, lowerCase);
}

double parseDouble(const std::string& text, double fallback)
{
    // The locale "C" is built in, so this can't fail.
    static const locale_t plain = newlocale(LC_ALL_MASK, "C", nullptr);
    char* end = nullptr;
    const double number = strtod_l(text.c_str(), &end, plain);
    return end == text.c_str() ? fallback : number;
}
