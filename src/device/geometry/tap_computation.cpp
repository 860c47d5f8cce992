#include "device/geometry/tap_computation.h"

#include <algorithm>
#include <bit>
#include <numeric>

namespace {

constexpr u32 largestScale = 8;
constexpr u32 largestAlignment = 64;
constexpr u32 largestPixel = 0xFFFF; // in bytes; this limit keeps every product below within 64 bits
constexpr u64 coordinateLimit = 1u << 31;

constexpr i32 tapRectErrors[8] = {
    GRABIX_ERROR_BAD_TAP_0_RECT, GRABIX_ERROR_BAD_TAP_1_RECT, GRABIX_ERROR_BAD_TAP_2_RECT, GRABIX_ERROR_BAD_TAP_3_RECT,
    GRABIX_ERROR_BAD_TAP_4_RECT, GRABIX_ERROR_BAD_TAP_5_RECT, GRABIX_ERROR_BAD_TAP_6_RECT, GRABIX_ERROR_BAD_TAP_7_RECT,
};

constexpr u32 saturate(u64 value)
{
    return static_cast<u32>(std::min<u64>(value, 0xFFFFFFFF));
}

constexpr bool readsPixelsLeft(u32 direction)
{
    return direction == bothReversed || direction == pixelsLeft;
}

constexpr bool readsLinesDown(u32 direction)
{
    return direction == normalDirection || direction == pixelsLeft;
}

// Converts the region of each tap from its place in the tap's part of the image to the order in which the tap sends its
// pixels and lines. Also counts the taps that have a region, and fails if there is none.
void orientTapRects(TapConfiguration& result, Status& status)
{
    const auto mirror = [](u32 end, u32 partEnd) { return end > partEnd ? end - partEnd : 0; };
    for (u32 k = 0; k < result.tapCount; ++k) {
        TapEntry& tap = result.taps[k];
        if (tap.roi.isEmpty()) continue;
        ++result.touchedTaps;
        const u32 left = readsPixelsLeft(tap.direction) ? mirror(result.sync.right, tap.roi.right) : tap.roi.left;
        const u32 top = readsLinesDown(tap.direction) ? tap.roi.top : mirror(result.sync.bottom, tap.roi.bottom);
        tap.roi = Rect(left, tap.roi.width, top, tap.roi.height);
    }
    if (result.touchedTaps == 0) status.fail(GRABIX_ERROR_ROI_TOO_LARGE);
}

// Several taps deliver the lines of an image in turn. Returns how many of the first `count` lines come from the given
// tap.
constexpr u32 countInterleavedLines(u32 count, u32 taps, u32 tap)
{
    return (count + taps - 1 - tap) / taps;
}

// For regions whose lines alternate: sets `line` of each region to its place in the order of delivery, counted from 0.
void orderLines(TapConfiguration& result, u32 regions)
{
    const bool down = readsLinesDown(result.regions[0].direction);
    for (u32 i = 0; i < regions; ++i)
        for (u32 other = 0; other < regions; ++other) {
            const u32 top = result.regions[i].rect.top, otherTop = result.regions[other].rect.top;
            const bool tapIsFirst = down ? other < i : other > i;
            if (otherTop < top || (otherTop == top && tapIsFirst)) ++result.regions[i].line;
        }
}

// Sets where each region goes in the destination. The regions lie side by side and below each other, like their blocks
// in the image.
void placeRegions(TapConfiguration& result, u32 regions, u32 blocksAcross)
{
    std::array<u32, 8> columnBytes{}, rowLines{};
    for (u32 i = 0; i < regions; ++i) {
        const RegionEntry& region = result.regions[i];
        u32& bytes = columnBytes[region.tap % blocksAcross];
        u32& lines = rowLines[region.tap / blocksAcross];
        bytes = std::max(bytes, region.rect.width / result.horizontalScale * result.bytesPerPixel);
        lines = std::max(lines, region.rect.height / result.verticalScale);
    }
    for (u32 i = 0; i < regions; ++i) {
        RegionEntry& region = result.regions[i];
        const auto column = columnBytes.begin() + region.tap % blocksAcross;
        const auto row = rowLines.begin() + region.tap / blocksAcross;
        region.xOffset = std::accumulate(columnBytes.begin(), column, 0u);
        region.line =
            result.invert ? std::accumulate(row + 1, rowLines.end(), 0u) : std::accumulate(rowLines.begin(), row, 0u);
    }
}

void checkRegions(const TapConfiguration& result, u32 regions, Status& status)
{
    for (u32 i = 0; i < regions; ++i) {
        const Rect& rect = result.regions[i].rect;
        if (rect.width % result.horizontalScale != 0 || rect.height % result.verticalScale != 0)
            return status.fail(GRABIX_ERROR_ROI_TOO_LARGE);
    }
    if (result.regions[0].direction > normalDirection) status.fail(GRABIX_ERROR_BAD_TAP_DIRECTION);
}

u64 extentBytes(const TapConfiguration& taps, u32 pixels)
{
    return u64{pixels} * taps.bytesPerPixel / taps.horizontalScale;
}

} // namespace

// ---- The part that all regions of a window share ------------------------------------------------------------------

TapComputation::TapComputation(TapLayout layout, const TapAttributes& attributes, const Request& request, Coerce coerce,
                               Status& status)
    : layout_(layout), attributes_(attributes), request_(request), coerce_(std::move(coerce))
{
    common_.image = attributes.image;
    common_.sync = attributes.sync;
    common_.acquisitionWindow = userToImage(request.window, layout == TapLayout::Normal && attributes.fieldMode);
    common_.taps = attributes.taps;
    common_.bytesPerPixel = attributes.bytesPerPixel;
    common_.bitsPerPixel = attributes.bitsPerPixel;
    common_.horizontalScale = request.horizontalScale;
    common_.verticalScale = request.verticalScale;
    common_.fieldMode = attributes.fieldMode;
    common_.invert = attributes.invert;

    checkNumbers(status);
    checkTaps(status);
    checkLayout(status);
    applyScale(status);
}

// Checks the values by which the computation divides, and those that determine how long a search takes.
void TapComputation::checkNumbers(Status& status) const
{
    const auto isScale = [](u32 scale) { return scale >= 1 && scale <= largestScale; };
    const auto isAlignment = [](u32 bytes) { return bytes >= 1 && bytes <= largestAlignment; };
    if (!isScale(request_.horizontalScale) || !isScale(request_.verticalScale)) status.fail(GRABIX_ERROR_BAD_SCALE);
    if (attributes_.bytesPerPixel == 0 || attributes_.bytesPerPixel > largestPixel)
        status.fail(GRABIX_ERROR_BAD_BITS_PER_PIXEL);
    if (!isAlignment(attributes_.transferAlignment) || !isAlignment(attributes_.counterWidthAlignment) ||
        !isAlignment(attributes_.counterLeftAlignment))
        status.fail(GRABIX_ERROR_ROI_WIDTH_NOT_ALIGNED);
}

void TapComputation::checkTaps(Status& status)
{
    if (status.failed()) return;
    for (u32 k = 0; k < common_.taps.size(); ++k) {
        const TapEntry& tap = common_.taps[k];
        if (!tap.validRect.isEmpty()) ++common_.tapCount;
        if (!contains(common_.image, tap.validRect) ||
            u64{tap.validRect.width} * common_.bytesPerPixel % attributes_.transferAlignment != 0)
            return status.fail(tapRectErrors[k]);
        if (tap.direction > pixelsLeft) return status.fail(GRABIX_ERROR_BAD_TAP_DIRECTION);
    }
    if (!std::has_single_bit(common_.tapCount)) return status.fail(GRABIX_ERROR_BAD_TAP_COUNT);
    if (!contains(common_.image, common_.acquisitionWindow)) status.fail(GRABIX_ERROR_BAD_ACQUISITION_WINDOW);
}

void TapComputation::checkLayout(Status& status)
{
    if (status.failed()) return;
    const TapLayoutRow& row = layoutRow(layout_);
    const u32 taps = common_.tapCount;
    const bool countFits = taps >= row.fewestTaps && taps <= row.mostTaps;
    // This error must be reported first, because a single tap can't be shared between the two halves of this layout,
    // and the checks below would divide by 0.
    if (layout_ == TapLayout::SplitAdjacent && !countFits) return status.fail(GRABIX_ERROR_BAD_TAP_COUNT);

    grid_ = row.gridFor(taps);
    checkArrangement(status);
    const bool normal = layout_ == TapLayout::Normal;
    if (!normal && common_.fieldMode) status.fail(GRABIX_ERROR_TAPS_NOT_INTERLACED);
    if (!countFits) status.fail(GRABIX_ERROR_BAD_TAP_COUNT);
    if (status.failed()) return;

    for (u32 k = 0; k < taps; ++k)
        if (common_.taps[k].direction != common_.taps[k - k % grid_.tapsOfBlock()].direction)
            return status.fail(GRABIX_ERROR_BAD_TAP_DIRECTION);

    if (attributes_.linescan && (normal ? attributes_.interlaced : grid_.frames.down > 1))
        return status.fail(GRABIX_ERROR_LINESCAN_NOT_FOR_TAPS);

    const Rect frames(common_.sync.left, saturate(u64{common_.sync.width} * grid_.frames.across), common_.sync.top,
                      saturate(u64{common_.sync.height} * grid_.frames.down));
    if (!normal && !contains(common_.image, frames)) status.fail(GRABIX_ERROR_BAD_SYNC_RECT);
}

// Returns the block that the tap belongs to. All blocks have the size of the first tap's valid rectangle.
Rect TapComputation::blockOfTap(u32 tap) const
{
    const Rect& first = common_.taps[0].validRect;
    const u32 block = tap / grid_.tapsOfBlock();
    return Rect(saturate(u64{first.width} * (block % grid_.blocks.across)), first.width,
                saturate(u64{first.height} * (block / grid_.blocks.across)), first.height);
}

void TapComputation::checkArrangement(Status& status) const
{
    for (u32 k = 0; k < grid_.frames.across * grid_.frames.down; ++k) {
        const Rect& rect = common_.taps[k].validRect;
        Rect expected = blockOfTap(k);
        // Compatibility: in this layout, only tap 0 must begin at line 0.
        if (layout_ == TapLayout::SplitAdjacent && k > 0) expected.top = rect.top;
        if (rect != expected || rect.width % grid_.pixelInterleave() != 0 || rect.height % grid_.lineInterleave() != 0)
            return status.fail(tapRectErrors[k]);
    }
}

void TapComputation::applyScale(Status& status)
{
    if (status.failed()) return;
    common_.pixelInterleave = grid_.pixelInterleave();
    common_.lineInterleave = grid_.lineInterleave();
    dropTaps(common_.pixelInterleave, common_.horizontalScale);
    dropTaps(common_.lineInterleave, common_.verticalScale);

    // A field consists of every second line, so a vertically scaled image can be taken from a single field.
    if (common_.fieldMode && common_.verticalScale != 1) {
        const auto halve = [](Rect& rect) { rect = Rect(rect.left, rect.width, rect.top / 2, rect.height / 2); };
        common_.fieldMode = 0;
        common_.verticalScale /= 2;
        halve(common_.taps[0].validRect);
        halve(common_.acquisitionWindow);
    }
}

// Scaling leaves out pixels or lines. If all pixels or lines of a tap would be left out, the tap isn't used at all, and
// `scale` is reduced to the scale of the remaining taps.
void TapComputation::dropTaps(u32 interleave, u32& scale)
{
    u32 kept = 0;
    for (u32 k = 0; k < interleave; ++k) {
        if (k % scale == 0) {
            ++kept;
            continue;
        }
        for (u32 partner = k; partner < common_.tapCount; partner += interleave)
            common_.taps[partner].validRect = Rect();
    }
    scale /= interleave / kept;
}

// ---- One region ---------------------------------------------------------------------------------------------------

Rect TapComputation::compute(const Rect& roi, TapConfiguration& result, Status& status) const
{
    result = common_;
    const Rect acquired = placeROI(roi, attributes_.cutsRegions, result, status);
    clipROIToTaps(result, status);
    buildRegions(result, status);
    computeWindow(result, status);
    return status.ok() ? acquired : Rect();
}

Rect TapComputation::placeROI(const Rect& roi, bool cut, TapConfiguration& result, Status& status)
{
    if (status.failed()) return {};
    const Rect& window = result.acquisitionWindow;
    const u32 h = result.horizontalScale, v = result.verticalScale;
    const u64 right = u64{roi.left} + roi.width, bottom = u64{roi.top} + roi.height;
    const bool inRange = std::max({right, bottom, u64{window.right}, u64{window.bottom}}) < coordinateLimit &&
                         std::max(window.left + right * h, window.top + bottom * v) <= 0xFFFFFFFF;
    if (inRange) {
        Rect placed(window.left + roi.left * h, roi.width * h, window.top + roi.top * v, roi.height * v);
        if (cut) placed = intersect(placed, window);
        const Rect acquired(roi.left, placed.width / h, roi.top, placed.height / v);
        placed = Rect(placed.left, acquired.width * h, placed.top, acquired.height * v);
        result.placedROI = placed;
        if (!placed.isEmpty() && contains(window, placed)) return acquired;
    }
    status.fail(GRABIX_ERROR_ROI_TOO_LARGE);
    return {};
}

void TapComputation::clipROIToTaps(TapConfiguration& result, Status& status) const
{
    if (status.failed()) return;
    const Rect& roi = result.placedROI;
    if (layout_ == TapLayout::Normal) {
        const u32 fields = result.fieldMode ? 2 : 1;
        if (!contains(result.taps[0].validRect, roi) || roi.top % fields != 0 || roi.height % fields != 0)
            return status.fail(GRABIX_ERROR_ROI_TOO_LARGE);
        result.taps[0].roi = Rect(roi.left, roi.width, roi.top / fields, roi.height / fields);
        return orientTapRects(result, status);
    }

    const u32 p = result.pixelInterleave, m = result.lineInterleave;
    if (roi.left % p != 0 || roi.width % p != 0) return status.fail(GRABIX_ERROR_ROI_WIDTH_NOT_ALIGNED);
    for (u32 k = 0; k < result.tapCount; ++k) {
        TapEntry& tap = result.taps[k];
        const Rect part = intersect(roi, tap.validRect);
        if (!part.isEmpty()) {
            const Rect block = blockOfTap(k);
            const u32 top = countInterleavedLines(part.top - block.top, m, k % m);
            const u32 bottom = countInterleavedLines(part.bottom - block.top, m, k % m);
            tap.roi = Rect((part.left - block.left) / p, part.width / p, top, bottom - top);
        }
        // Taps whose pixels alternate must deliver equal parts of the region. Only in the layout Adjacent, some may
        // deliver nothing.
        const bool mayBeEmpty = layout_ == TapLayout::Adjacent;
        if (tap.roi != result.taps[k - k % p].roi && !(mayBeEmpty && tap.roi.isEmpty()))
            return status.fail(GRABIX_ERROR_ROI_TOO_LARGE);
    }
    orientTapRects(result, status);
}

void TapComputation::buildRegions(TapConfiguration& result, Status& status) const
{
    if (status.failed()) return;
    // Taps whose pixels alternate are combined into a single region with wider pixels.
    const u32 p = result.pixelInterleave;
    u32 regions = 0;
    for (u32 k = 0; k < result.tapCount; ++k) {
        const TapEntry& tap = result.taps[k];
        if (tap.roi.isEmpty()) continue;
        if (k % p == 0) {
            RegionEntry& region = result.regions[regions++];
            region.rect = tap.roi;
            region.direction = tap.direction;
            region.tap = k / p;
        }
        result.regions[regions - 1].dataLanes |= tap.dataLanes;
    }
    result.bytesPerPixel *= result.touchedTaps / regions;

    if (result.lineInterleave > 1) {
        result.interleavedRegions = result.touchedTaps;
        orderLines(result, regions);
    } else {
        placeRegions(result, regions, grid_.blocks.across);
    }
    checkRegions(result, regions, status);
}

void TapComputation::computeWindow(TapConfiguration& result, Status& status) const
{
    if (status.failed()) return;
    const u32 regions = countRegions(result);
    Rect window = result.regions[0].rect;
    for (u32 i = 1; i < regions; ++i) {
        const Rect& rect = result.regions[i].rect;
        const u32 left = std::min(window.left, rect.left), top = std::min(window.top, rect.top);
        window = Rect(left, std::max(window.right, rect.right) - left, top, std::max(window.bottom, rect.bottom) - top);
    }

    // Aligning the window and adapting it to the hardware can undo each other's changes. So repeat both until they
    // agree.
    constexpr u32 mostAttempts = 512;
    bool agreed = false;
    for (u32 attempt = 0; attempt < mostAttempts && !agreed; ++attempt) {
        const Rect aligned = alignWindow(window, result);
        window = coerce_(aligned);
        agreed = window == aligned;
    }
    if (!agreed) status.fail(GRABIX_ERROR_ROI_NOT_FOR_TAPS);
    result.window = window;

    if (window.isEmpty() || !contains(result.sync, window)) {
        const bool narrow = result.sync.width < attributes_.minCounterWidth;
        return status.replace(narrow ? GRABIX_ERROR_BAD_MAX_IMAGE_RECT : GRABIX_ERROR_ROI_WIDTH_NOT_ALIGNED);
    }
    for (u32 i = 0; i < regions; ++i) {
        const Rect& rect = result.regions[i].rect;
        for (const u32 pixels : {rect.left - window.left, rect.width, window.right - rect.right})
            if (extentBytes(result, pixels) % attributes_.transferAlignment != 0)
                return status.replace(GRABIX_ERROR_ROI_WIDTH_NOT_ALIGNED);
    }
}

// Widens the window to the left, so that its position and width in bytes suit the counters of the board, as nearly as
// whole pixels allow.
Rect TapComputation::alignWindow(const Rect& window, const TapConfiguration& result) const
{
    const u64 b = result.bytesPerPixel, h = result.horizontalScale;
    const u64 alignment = attributes_.counterWidthAlignment;
    u64 left = window.left, width = window.width;
    const auto widen = [&](u64 bytes) {
        const u64 pixels = bytes / b * h;
        width += pixels;
        left -= std::min(left, pixels);
    };

    if (const u64 rest = width / h * b % alignment) widen(alignment - rest);
    const u64 bytes = width / h * b;
    if (bytes < attributes_.minCounterWidth)
        widen((attributes_.minCounterWidth - bytes + alignment - 1) / alignment * alignment);

    if (const u64 rest = left / h * b % attributes_.counterLeftAlignment) {
        const u64 shift = rest / b * h;
        const u64 step = std::max<u64>(alignment / b * h, 1);
        width += (shift + step - 1) / step * step;
        left -= shift;
    }
    return Rect(static_cast<u32>(left), saturate(width), window.top, window.height);
}

// ---- Properties of a configuration --------------------------------------------------------------------------------

u32 countRegions(const TapConfiguration& taps)
{
    return std::ranges::count_if(taps.regions, [](const RegionEntry& region) { return !region.rect.isEmpty(); });
}

u64 lineBytes(const TapConfiguration& taps)
{
    return u64{taps.window.width / taps.horizontalScale} * taps.bytesPerPixel * countRegions(taps);
}

bool mustRearrange(const TapConfiguration& taps, u32 roiWidth, u32 rowPixels, u32 rowBytes)
{
    const RegionEntry& region = taps.regions[0];
    const bool wholeWindow = countRegions(taps) == 1 && extentBytes(taps, region.rect.left - taps.window.left) == 0 &&
                             extentBytes(taps, taps.window.right - region.rect.right) == 0;
    return !wholeWindow || rowPixels != roiWidth || rowBytes != lineBytes(taps) ||
           readsLinesDown(region.direction) == (taps.invert != 0);
}
