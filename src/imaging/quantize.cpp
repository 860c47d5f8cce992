#include "imaging/quantize.h"

#include <algorithm>
#include <vector>

namespace {

struct Entry {
    u16 color; // five bits each of red, green and blue
    u8 index;
    u32 count;
};

u16 toRGB555(u32 pixel)
{
    return static_cast<u16>((pixel >> 9 & 0x7C00) | (pixel >> 6 & 0x3E0) | (pixel >> 3 & 0x1F));
}

u32 toPixel(u32 color)
{
    return (color & 0x7C00) << 9 | (color & 0x3E0) << 6 | (color & 0x1F) << 3;
}

int squaredDistance(u16 a, u16 b)
{
    int sum = 0;
    for (const int shift : {0, 5, 10}) {
        const int difference = (a >> shift & 0x1F) - (b >> shift & 0x1F);
        sum += difference * difference;
    }
    return sum;
}

} // namespace

void quantize(const u32* pixels, u32 width, u32 height, u32 rowPixels, std::span<u32, 256> palette, u8* indices)
{
    std::vector<Entry> table(1 << 15);
    const auto forEachPixel = [&](auto work) {
        for (u64 y = 0; y < height; ++y)
            for (u32 x = 0; x < width; ++x) work(table[toRGB555(pixels[y * rowPixels + x])]);
    };
    for (u32 color = 0; color < table.size(); ++color) table[color].color = static_cast<u16>(color);
    forEachPixel([](Entry& entry) { ++entry.count; });

    std::ranges::sort(table,
                      [](Entry a, Entry b) { return a.count != b.count ? a.count > b.count : a.color < b.color; });
    const std::span chosen = std::span(table).first(palette.size());
    for (u32 index = 0; index < palette.size(); ++index) {
        chosen[index].index = static_cast<u8>(index);
        palette[index] = toPixel(chosen[index].color);
    }
    for (Entry& entry : std::span(table).subspan(palette.size())) {
        if (entry.count == 0) break;
        entry.index =
            std::ranges::min(chosen, {}, [&](Entry e) { return squaredDistance(e.color, entry.color); }).index;
    }

    std::ranges::sort(table, {}, &Entry::color);
    forEachPixel([&](const Entry& entry) { *indices++ = entry.index; });
}
