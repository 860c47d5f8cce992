// Each row of a Bayer mosaic has green pixels, and pixels of one more color, which is called the row's own color here:
// red or blue. The other color comes from the rows above and below.
#include "imaging/bayer.h"

#include <algorithm>
#include <bit>
#include <cstddef>
#include <cstring>
#include <optional>

namespace {

constexpr u32 gainBits = 10; // a gain is a fixed-point number with this many binary places

constexpr u32 tableEntry(u32 sample, u32 gain, u32 shift, ColorByte color)
{
    return std::min(sample * gain >> shift, 255u) << static_cast<u32>(color);
}

template <class Sample>
struct Row {
    const Sample *above, *samples, *below;
    u32* pixels;
    bool isRed;                     // whether the row's own color is red; otherwise it is blue
    const u32 *own, *green, *other; // the tables of the colors
};

// The neighbors of a column or a row. At the edge of the image, the only neighbor stands for both. If there is none,
// the column or row itself is used.
struct Neighbors {
    std::size_t before, after;

    Neighbors(std::size_t place, std::size_t count)
        : before(place > 0 ? place - 1 : count > 1), after(place + 1 < count ? place + 1 : before)
    {
    }
};

template <class Sample>
void decodePixel(const Row<Sample>& row, std::size_t x, std::size_t columns, bool isGreen)
{
    const auto [left, right] = Neighbors(x, columns);
    const u32 horizontal = row.samples[left] + row.samples[right], vertical = row.above[x] + row.below[x];
    const u32 diagonal = row.above[left] + row.above[right] + row.below[left] + row.below[right];
    row.pixels[x] = isGreen
                        ? row.own[horizontal >> 1] | row.green[row.samples[x]] | row.other[vertical >> 1]
                        : row.own[row.samples[x]] | row.green[(horizontal + vertical) >> 2] | row.other[diagonal >> 2];
}

// ---- The inside of a row: pairs of a pixel with the row's own color and a green pixel ------------------------------

template <class Sample>
void lookUpPairs(const Row<Sample> row, std::size_t x, std::size_t pairs)
{
    u32 greenBefore = row.samples[x - 1], verticalBefore = row.above[x - 1] + row.below[x - 1], own = row.samples[x];
    for (const std::size_t end = x + 2 * pairs; x < end; x += 2) {
        const u32 green = row.samples[x + 1], ownAfter = row.samples[x + 2];
        const u32 greenAround = row.above[x] + row.below[x] + greenBefore + green;
        const u32 vertical = row.above[x + 1] + row.below[x + 1];
        row.pixels[x] = row.own[own] | row.green[greenAround >> 2] | row.other[(verticalBefore + vertical) >> 2];
        row.pixels[x + 1] = row.own[(own + ownAfter) >> 1] | row.green[green] | row.other[vertical >> 1];
        greenBefore = green;
        verticalBefore = vertical;
        own = ownAfter;
    }
}

// With 8 bits, looking up the colors takes most of the time, and nearly all tables just multiply by a gain. Multiplying
// gives the same pixels three times as fast, because the compiler can process eight pairs at once.
struct Gains {
    u16 red, green, blue;
};

// Returns the gain that gives the same colors as the table, or nothing if no gain below 4 does.
std::optional<u16> gainOf(const u32* table, ColorByte color)
{
    u32 gain = 0; // the lowest gain that reaches every entry
    for (u32 i = 1; i < 256; ++i) {
        const u32 level = table[i] >> static_cast<u32>(color) & 0xFF;
        gain = std::max(gain, ((level << gainBits) + i - 1) / i);
    }
    if (gain >= 4 << gainBits) return {};
    for (u32 i = 0; i < 256; ++i)
        if (table[i] != tableEntry(i, gain, gainBits, color)) return {};
    return gain;
}

std::optional<Gains> gainsOf(const BayerTables& tables)
{
    const auto red = gainOf(tables.red, ColorByte::red), green = gainOf(tables.green, ColorByte::green),
               blue = gainOf(tables.blue, ColorByte::blue);
    if (!red || !green || !blue) return {};
    return Gains{*red, *green, *blue};
}

// The compiler vectorizes the loop in multiplyPairs() only if all calculations, loads and stores have at most 16 bits.
// The 32-bit product in amplify() is allowed, because only its upper half is used. Run benchmarks/bayer.cpp after each
// change.
static_assert(std::endian::native == std::endian::little);

struct TwoSamples {
    u16 first, second;

    explicit TwoSamples(const u8* samples)
    {
        u16 both;
        std::memcpy(&both, samples, sizeof both);
        first = both & 0xFF;
        second = both >> 8;
    }
};

inline u16 amplify(u16 level, u16 gain)
{
    const auto amplified = static_cast<std::int16_t>(u32{static_cast<u16>(level << (16 - gainBits))} * gain >> 16);
    return amplified < 255 ? amplified : 255;
}

template <bool isRed>
inline void storePixel(std::byte* pixel, u16 own, u16 green, u16 other, Gains gains)
{
    const u16 low = amplify(isRed ? other : own, gains.blue) | amplify(green, gains.green) << 8;
    const u16 high = amplify(isRed ? own : other, gains.red);
    std::memcpy(pixel, &low, sizeof low);
    std::memcpy(pixel + sizeof low, &high, sizeof high);
}

// `above`, `samples` and `below` point to the sample before the first pair.
template <bool isRed>
void multiplyPairs(std::byte* __restrict pixels, const u8* __restrict above, const u8* __restrict samples,
                   const u8* __restrict below, std::size_t pairs, Gains gains)
{
    for (std::size_t x = 0; x < 2 * pairs; x += 2) {
        const TwoSamples up(above + x), upNext(above + x + 2), down(below + x), downNext(below + x + 2);
        const TwoSamples here(samples + x), next(samples + x + 2);
        const u16 greenAround = up.second + down.second + here.first + next.first;
        const u16 vertical = upNext.first + downNext.first, diagonal = up.first + down.first + vertical;
        const u16 horizontal = here.second + next.second;
        storePixel<isRed>(pixels + x * sizeof(u32), here.second, greenAround >> 2, diagonal >> 2, gains);
        storePixel<isRed>(pixels + (x + 1) * sizeof(u32), horizontal >> 1, next.first, vertical >> 1, gains);
    }
}

// ---- The image ----------------------------------------------------------------------------------------------------

template <class Sample, class DecodePairs>
void decodeRows(u32* destination, const Sample* source, const BayerJob& job, DecodePairs decodePairs)
{
    const bool startsRed = job.pattern == BayerPattern::grbg || job.pattern == BayerPattern::rggb;
    const bool startsGreen = job.pattern == BayerPattern::grbg || job.pattern == BayerPattern::gbrg;
    const std::size_t columns = job.columns;
    for (std::size_t y = 0; y < job.rows; ++y) {
        const auto [up, down] = Neighbors(y, job.rows);
        const bool isOdd = y % 2, isRed = startsRed != isOdd;
        const Row<Sample> row = {
            .above = source + up * job.sourceRowPixels,
            .samples = source + y * job.sourceRowPixels,
            .below = source + down * job.sourceRowPixels,
            .pixels = destination + y * job.destinationRowPixels,
            .isRed = isRed,
            .own = isRed ? job.tables.red : job.tables.blue,
            .green = job.tables.green,
            .other = isRed ? job.tables.blue : job.tables.red,
        };

        // A pair needs a neighbor on each side, so the pixels at both ends of the row are decoded one by one.
        const std::size_t firstGreen = startsGreen == isOdd, first = firstGreen + 1;
        const std::size_t pairs = columns > first ? (columns - first - 1) / 2 : 0;
        const auto decodeSingly = [&](std::size_t x, std::size_t end) {
            for (; x < end; ++x) decodePixel(row, x, columns, x % 2 == firstGreen);
        };
        decodeSingly(0, std::min(first, columns));
        if (pairs > 0) decodePairs(row, first, pairs);
        decodeSingly(first + 2 * pairs, columns);
    }
}

} // namespace

void fillBayerTable(u32* table, ColorByte color, double gain, u32 bits)
{
    const u32 fixedGain = static_cast<u32>(gain * (1 << gainBits) + 0.5);
    const u32 shift = gainBits + (bits == 0 ? 8 : bits) - 8;
    const u32 entries = bits <= 8 ? 256 : 65536;
    for (u32 sample = 0; sample < entries; ++sample) table[sample] = tableEntry(sample, fixedGain, shift, color);
}

void bayerDecode8Bit(u32* destination, const u8* source, const BayerJob& job)
{
    const std::optional<Gains> gains = gainsOf(job.tables);
    if (!gains) return decodeRows(destination, source, job, lookUpPairs<u8>);
    decodeRows(destination, source, job, [&](const Row<u8>& row, std::size_t x, std::size_t pairs) {
        const auto multiply = row.isRed ? multiplyPairs<true> : multiplyPairs<false>;
        multiply(reinterpret_cast<std::byte*>(row.pixels + x), row.above + x - 1, row.samples + x - 1,
                 row.below + x - 1, pairs, *gains);
    });
}

void bayerDecode16Bit(u32* destination, const u16* source, const BayerJob& job)
{
    decodeRows(destination, source, job, lookUpPairs<u16>);
}
