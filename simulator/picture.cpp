#include "simulator/picture.h"

#include <algorithm>
#include <iterator>

namespace simulator {

namespace {

constexpr u32 letterWidth = 5, letterHeight = 7, letterPitch = 6, letterCells = letterWidth * letterHeight;
constexpr u32 white = 0xFFFFFF, black = 0;

// Each glyph has seven rows of five bits, from top to bottom. The digits must come first, because they are found by
// their value.
struct Glyph {
    char letter;
    u8 rows[letterHeight];
};
// clang-format off
constexpr Glyph font[] = {
    {'0', {0x0E, 0x11, 0x11, 0x11, 0x11, 0x11, 0x0E}}, {'1', {0x04, 0x0C, 0x04, 0x04, 0x04, 0x04, 0x0E}},
    {'2', {0x0E, 0x11, 0x01, 0x02, 0x04, 0x08, 0x1F}}, {'3', {0x1F, 0x02, 0x04, 0x02, 0x01, 0x11, 0x0E}},
    {'4', {0x02, 0x06, 0x0A, 0x12, 0x1F, 0x02, 0x02}}, {'5', {0x1F, 0x10, 0x1E, 0x01, 0x01, 0x11, 0x0E}},
    {'6', {0x06, 0x08, 0x10, 0x1E, 0x11, 0x11, 0x0E}}, {'7', {0x1F, 0x01, 0x02, 0x04, 0x08, 0x08, 0x08}},
    {'8', {0x0E, 0x11, 0x11, 0x0E, 0x11, 0x11, 0x0E}}, {'9', {0x0E, 0x11, 0x11, 0x0F, 0x01, 0x02, 0x0C}},
    {'x', {0x00, 0x00, 0x11, 0x0A, 0x04, 0x0A, 0x11}}, {'A', {0x0E, 0x11, 0x11, 0x1F, 0x11, 0x11, 0x11}},
    {'E', {0x1F, 0x10, 0x10, 0x1E, 0x10, 0x10, 0x1F}}, {'F', {0x1F, 0x10, 0x10, 0x1E, 0x10, 0x10, 0x10}},
    {'L', {0x10, 0x10, 0x10, 0x10, 0x10, 0x10, 0x1F}}, {'M', {0x11, 0x1B, 0x15, 0x15, 0x11, 0x11, 0x11}},
    {'O', {0x0E, 0x11, 0x11, 0x11, 0x11, 0x11, 0x0E}}, {'P', {0x1E, 0x11, 0x11, 0x1E, 0x10, 0x10, 0x10}},
    {'R', {0x1E, 0x11, 0x11, 0x1E, 0x14, 0x12, 0x11}}, {'T', {0x1F, 0x04, 0x04, 0x04, 0x04, 0x04, 0x04}},
};
// clang-format on

// Returns whether a letter covers a cell. The cells of a text are numbered letter by letter, and row by row within a
// letter.
bool isCellLit(const Glyph& glyph, u32 cell)
{
    return glyph.rows[cell % letterCells / letterWidth] >> (letterWidth - 1 - cell % letterWidth) & 1;
}

constexpr u32 gray(u32 level)
{
    return level * 0x010101;
}

} // namespace

u32 PixelFormat::depth() const
{
    const bool whole = components <= 1 && phantomComponents == 0;
    return std::clamp(whole ? bits : bitsPerComponent, 1u, 64u);
}

u64 PixelFormat::pack(u32 rgb) const
{
    const u32 depth = this->depth();
    const u32 blue = rgb & 0xFF, green = rgb >> 8 & 0xFF, red = rgb >> 16;
    const u32 luma = (2 * red + 5 * green + blue) / 8;
    u64 pixel = 0;
    for (u32 i = 0; i < std::max(components, 1u) && i * depth < 64; ++i) {
        const u64 level = components < 3 ? luma : i == 0 ? blue : i == 1 ? green : red;
        pixel |= (level * 0x0101010101010101 >> (64 - depth)) << (i * depth);
    }
    return pixel;
}

Picture::Picture(u32 width, u32 height, const PixelFormat& format)
    : width_(width),
      height_(height),
      unit_(std::max(1u, std::min(width / 160, height / 120))),
      format_(format),
      corner_{"TOP LEFT", 10 * unit_, 4 * unit_, unit_}
{
    const auto centered = [&](const std::string& letters, u32 top, u32 scale) {
        const u32 half = static_cast<u32>(letters.size()) * letterPitch * scale / 2;
        return Text{letters, width / 2 - std::min(half, width / 2), top, scale};
    };
    size_ = centered(std::to_string(width) + " x " + std::to_string(height), height / 4, 2 * unit_);
    number_ = frame_ = centered("FRAME 000000000", height / 2 - 4 * unit_, unit_);
    frame_.letters.resize(5);
    number_.letters.erase(0, 6);
    number_.left += 6 * letterPitch * unit_;
}

u32 Picture::Text::cellAt(u32 x, u32 y) const
{
    if (x < left || y < top || y >= top + letterHeight * scale) return steady;
    const u32 column = (x - left) / scale, row = (y - top) / scale, letter = column / letterPitch;
    if (column % letterPitch >= letterWidth || letter >= letters.size()) return steady;
    return letter * letterCells + row * letterWidth + column % letterPitch;
}

bool Picture::Text::isLit(u32 x, u32 y) const
{
    const u32 cell = cellAt(x, y);
    if (cell == steady) return false;
    const char letter = letters[cell / letterCells];
    const auto glyph =
        std::find_if(std::begin(font), std::end(font), [&](auto& glyph) { return glyph.letter == letter; });
    return glyph != std::end(font) && isCellLit(*glyph, cell);
}

u32 Picture::cellAt(u32 x, u32 y) const
{
    return x % 32 == 0 && y % 32 == 0 ? cells - 1 : number_.cellAt(x, y);
}

u32 Picture::cellColor(u32 cell, u32 frame)
{
    if (cell == cells - 1) return gray(frame & 0xFF);
    constexpr u32 places[] = {100000000, 10000000, 1000000, 100000, 10000, 1000, 100, 10, 1};
    return isCellLit(font[frame / places[cell / letterCells] % 10], cell) ? white : black;
}

u32 Picture::colorAt(u32 x, u32 y) const
{
    if (x == 0 || y == 0 || x + 1 >= width_ || y + 1 >= height_) return white;
    const bool inArrowHead = x > unit_ && y > unit_ && x + y < 12 * unit_;
    if (inArrowHead || corner_.isLit(x, y) || size_.isLit(x, y) || frame_.isLit(x, y)) return white;

    const u32 plateWidth = 9 * letterPitch * unit_ + unit_, plateHeight = (letterHeight + 2) * unit_;
    if (x - (number_.left - unit_) < plateWidth && y - (number_.top - unit_) < plateHeight) return black;

    const u64 along = x - width_ / 10, bars = width_ - width_ / 10 * 2, percent = y * u64(100) / height_;
    if (along < bars) {
        if (percent >= 62 && percent < 74) return gray(static_cast<u32>(along * 16 / bars * 17));
        if (percent >= 74 && percent < 79) return gray(static_cast<u32>(along * 256 / bars));
        if (percent >= 83 && percent < 91) {
            const u32 bar = 7 - static_cast<u32>(along * 8 / bars);
            return (bar & 4 ? 0x00FF00 : 0) | (bar & 2 ? 0xFF0000 : 0) | (bar & 1 ? 0x0000FF : 0);
        }
    }
    // This fine pattern differs between neighboring pixels, so that tests notice a picture that is shifted by one
    // pixel.
    return gray(static_cast<u32>(56 + y * u64(64) / height_ + (x + 3 * y) % 8));
}

u32 Picture::color(u32 x, u32 y, u32 frame) const
{
    const u32 cell = cellAt(x, y);
    return cell == steady ? colorAt(x, y) : cellColor(cell, frame);
}

} // namespace simulator
