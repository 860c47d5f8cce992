#include "simulator/pixel_path.h"

#include <algorithm>
#include <bit>
#include <cstdlib>

#include "grabix/grabix.h"
#include "simulator/memory.h"

namespace simulator {

namespace {

enum TypeCode : u32 { tavik = 0x6011, relup, somav = 0x6014, pudex, gorup, hesk, jalvo, kimro, mivra = 0x6021 };

constexpr u64 lowBits(u32 bits)
{
    return bits < 64 ? (u64{1} << bits) - 1 : ~u64{0};
}

u64 swapRedAndBlue(u64 pixel)
{
    return (pixel & ~u64{0xFF00FF}) | (pixel >> 16 & 0xFF) | (pixel & 0xFF) << 16;
}

// The table of hues covers only a quarter of the color circle. The circle begins at red.
u32 toHSL(const ColorTables& tables, i32 red, i32 green, i32 blue)
{
    const i32 x = 2 * red - green - blue, y = green - blue;
    const u32 angle = tables.red[std::abs(x)][std::abs(y)], upper = x < 0 ? 128 - angle : angle;
    const u8 hue = static_cast<u8>(y < 0 ? 256 - upper : upper);
    return hue << 16 | tables.green[std::abs(x)][std::abs(y)] << 8 | tables.blue[(red + green + blue) / 3];
}

} // namespace

void PixelPath::commit(u32 typeCode, const AcquisitionSetupRecord& setup, const FrontEndBlock& frontEnd)
{
    const std::shared_ptr<const Table> before = table_;
    *this = {};
    const auto setTable = [&](Kind kind, std::size_t size) {
        const Memory memory = memoryBlock(frontEnd.lookupTable);
        if (memory.size != size) return;
        kind_ = kind;
        const auto* const bytes = reinterpret_cast<const u8*>(memory.data);
        const bool isSame = before && std::equal(bytes, bytes + size, before->data(), before->data() + before->size());
        table_ = isSame ? before : std::make_shared<const Table>(bytes, bytes + size);
    };
    switch (typeCode) {
    case tavik: kind_ = Kind::decoder; break;
    case gorup: setTable(Kind::decoder, sizeof(ColorTables)); break;
    case relup: setTable(Kind::eightBits, 256); break;
    case somav:
    case pudex: setTable(Kind::tenBits, 1024 * sizeof(u16)); break;
    case hesk:
    case jalvo:
    case mivra: setTable(Kind::dataLines, 2 * 65536 * sizeof(u16)); break;
    case kimro:
        for (const ThresholdBlock& block : recordsInBlock<ThresholdBlock>(frontEnd.lookupTable))
            if (block.mode & block.binary)
                setCurve(block.mode & block.inverse ? GRABIX_LUT_INVERSE_BINARY : GRABIX_LUT_BINARY, block.low,
                         block.high);
        break;
    default: setCurve(frontEnd.lutType, frontEnd.lowThreshold, frontEnd.highThreshold);
    }
    const bool isAnalog = typeCode <= gorup;
    if (isAnalog && !setup.taps.fieldMode && setup.fieldMode <= 1) field_ = setup.fieldMode;
}

void PixelPath::setCurve(u32 type, u32 low, u32 high)
{
    if (type == GRABIX_LUT_INVERSE) kind_ = Kind::inverse;
    if (type != GRABIX_LUT_BINARY && type != GRABIX_LUT_INVERSE_BINARY) return;
    kind_ = type == GRABIX_LUT_BINARY ? Kind::binary : Kind::inverseBinary;
    low_ = low;
    high_ = high;
}

void PixelPath::programDecoder(u32 registers)
{
    const std::vector<u8> image = recordsInBlock<u8>(registers);
    inColor_ = image.size() <= decoderOutputRegister || image[decoderOutputRegister] == rgbOutput;
}

// The library swaps the lanes if the camera sends red on the first lane. So if they are swapped, the simulated camera
// sends red there.
void PixelPath::programWindow(const AcquisitionWindowBlock& window)
{
    sendsRedFirst_ = window.laneSelectors[0] == window.redAndBlueSwapped;
}

u64 PixelPath::pixel(u32 rgb, const PixelFormat& format, u32 lanes) const
{
    switch (kind_) {
    case Kind::plain: return format.pack(rgb);
    case Kind::eightBits: return (*table_)[PixelFormat{8}.pack(rgb)];
    case Kind::tenBits: return wideEntry(PixelFormat{10}.pack(rgb)) & lowBits(format.bits);
    case Kind::dataLines: return throughDataLines(format.pack(rgb), lanes) & lowBits(format.bits);
    case Kind::decoder:
        return format.bits > 8 ? throughDecoder(rgb) : throughDecoder(rgb) >> 8 * std::countr_zero(lanes | 4) & 0xFF;
    default: return throughCurve(format.pack(rgb), format);
    }
}

u64 PixelPath::throughCurve(u64 pixel, const PixelFormat& format) const
{
    const u32 depth = format.depth();
    const u64 top = lowBits(depth);
    u64 result = 0;
    for (u32 i = 0; i < std::max(format.components, 1u) && i * depth < 64; ++i) {
        const u64 value = pixel >> i * depth & top;
        const bool isWhite = (value >= low_ && value <= high_) == (kind_ == Kind::binary);
        result |= (kind_ == Kind::inverse ? top - value : isWhite ? top : 0) << i * depth;
    }
    return result;
}

// The board has two lookup chips with 16 data lines each. The data of the other taps can be left out, because it
// doesn't affect the lines of this tap.
u64 PixelPath::throughDataLines(u64 pixel, u32 lanes) const
{
    const u32 firstLine = 8 * std::countr_zero(lanes | 0x80);
    const u64 in = (sendsRedFirst_ ? swapRedAndBlue(pixel) : pixel) << firstLine;
    const u64 out = (wideEntry(in & 0xFFFF) | u64{wideEntry(0x10000 | (in >> 16 & 0xFFFF))} << 16) >> firstLine;
    return sendsRedFirst_ ? swapRedAndBlue(out) : out;
}

// Returns one byte for each of the three lanes.
u32 PixelPath::throughDecoder(u32 rgb) const
{
    if (!inColor_) rgb = static_cast<u32>(PixelFormat{8}.pack(rgb)) * 0x010101;
    if (!table_) return rgb;
    const auto& tables = *reinterpret_cast<const ColorTables*>(table_->data());
    const u8 red = static_cast<u8>(rgb >> 16), green = static_cast<u8>(rgb >> 8), blue = static_cast<u8>(rgb);
    if (convertsToHSL_) return toHSL(tables, red, green, blue);
    return tables.red[red][green] << 16 | tables.green[red][green] << 8 | tables.blue[blue];
}

u16 PixelPath::wideEntry(u64 index) const
{
    return static_cast<u16>((*table_)[2 * index] | (*table_)[2 * index + 1] << 8);
}

} // namespace simulator
