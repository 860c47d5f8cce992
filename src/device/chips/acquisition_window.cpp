#include "device/chips/acquisition_window.h"

#include <algorithm>
#include <span>

namespace {

constexpr u32 wordSize = 8, lanes = 4; // the size is in bytes

std::span<const RegionEntry> tapsOfBoard(const TapConfiguration& taps)
{
    return {taps.regions.data(), AcquisitionWindowBlock::taps};
}

bool isTapInUse(const RegionEntry& tap)
{
    return !tap.rect.isEmpty();
}

// Fills in the fields that describe the length of a line. Returns the number of words in a line from all taps together.
u64 measureLine(const TapConfiguration& taps, AcquisitionWindowBlock& block, Status& status)
{
    constexpr u64 counterRange = 4096;
    const u64 tapLine = u64{taps.window.width / taps.horizontalScale} * taps.bytesPerPixel / wordSize;
    block.tapsInUse = static_cast<u32>(std::ranges::count_if(tapsOfBoard(taps), isTapInUse));
    const u64 line = tapLine * block.tapsInUse;
    block.tapLineLength = static_cast<u32>(tapLine);
    block.lineLength = static_cast<u32>(line);
    block.lastWordOfTap = block.tapLineLength - 1;
    if (line < counterRange && tapLine - 1 < counterRange) return line;

    if (line == tapLine && taps.touchedTaps <= 1 && !taps.fieldMode)
        for (u32 piece = counterRange / 2; piece >= 2; piece /= 2)
            if (line % piece == 0) {
                block.lineLength = piece;
                block.lastWordOfTap = piece - 1;
                return line;
            }
    status.fail(GRABIX_ERROR_ROI_TOO_LARGE);
    return line;
}

// Returns the data lane that each of four bytes comes from, as a number of two bits for each byte. If a pixel has fewer
// bytes, its numbers are repeated.
u8 selectLanes(const SecondGenAcqWindow& window, u32 laneMask, u32 bytesPerPixel)
{
    if (window.swapRGB && !window.swapColumns) return AcquisitionWindowBlock::redAndBlueSwapped; // for all pixel sizes
    const u32 bytes = std::clamp(bytesPerPixel, 1u, lanes), bits = 2 * bytes;
    u32 pixel = 0;
    for (u32 lane = 0, taken = 0; lane < lanes && taken < bytes; ++lane)
        if (laneMask >> lane & 1) pixel |= lane << 2 * taken++;
    if (window.swapRGB) pixel = AcquisitionWindowBlock::redAndBlueSwapped;

    const u32 all = (1 << bits) - 1;
    pixel &= all;
    if (window.swapColumns && bytes % 2 == 0) pixel = (pixel >> bits / 2 | pixel << bits / 2) & all;
    u32 selectors = 0;
    for (u32 i = 0; i < lanes / bytes; ++i) selectors |= pixel << i * bits;
    return static_cast<u8>(selectors);
}

// Returns how many words of the board's memory the acquisition uses. If it can't hold all images at the same time, the
// memory is a ring buffer whose size is a multiple of `chunk`.
u32 limitMemory(const SecondGenAcqWindow& window, u64 image, u64 chunk, Status& status)
{
    constexpr u64 counterRange = 0x1000000;
    const u64 memory = window.memorySize / wordSize;
    u64 limit = image * window.onboardFrames;
    if (window.usesWholeMemory) {
        limit = memory;
    } else if (window.onboardFrames == 0 && chunk != 0) {
        limit = memory / chunk * chunk;
        if (limit == counterRange) limit -= chunk;
    }
    if (limit == counterRange) --limit;
    if (limit == 0 || limit > memory) status.fail(GRABIX_ERROR_NOT_ENOUGH_ONBOARD_MEMORY);
    return static_cast<u32>(limit);
}

} // namespace

void checkLineGeometry(const TapConfiguration& taps, Status& status)
{
    AcquisitionWindowBlock unused;
    if (status.ok()) measureLine(taps, unused, status);
}

AcquisitionWindowBlock fillAcquisitionWindowBlock(const SecondGenAcqWindow& window, const TapConfiguration& taps,
                                                  Status& status)
{
    AcquisitionWindowBlock block;
    if (status.failed()) return block;
    const u64 line = measureLine(taps, block, status);
    for (u32 i = 0, start = 0; i < block.taps; ++i) {
        const RegionEntry& tap = taps.regions[i];
        if (!isTapInUse(tap)) continue;
        block.reversed[i] = tap.direction != linesUp && tap.direction != normalDirection;
        block.tapStart[i] = start + (block.reversed[i] ? block.tapLineLength - 1 : 0);
        block.tapMask |= 1 << i;
        block.laneSelectors[i] = selectLanes(window, tap.dataLanes, taps.bytesPerPixel);
        start += block.tapLineLength;
    }

    const u32 lines = taps.window.height / taps.verticalScale;
    const u64 image = line * lines * (taps.fieldMode ? 2 : 1);
    block.pixelSizeCode = std::min(taps.bytesPerPixel - 1, 2u);
    block.fieldLength = taps.fieldMode ? block.tapLineLength * lines & 0x7FFFFFFF : 0;
    block.imageLength = static_cast<u32>(image);
    block.onboardFrames = window.onboardFrames;
    block.memoryLimit = limitMemory(window, image, taps.fieldMode ? image : line, status);
    return block;
}
