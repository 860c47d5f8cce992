#include "device/thirdgen/roi_third_gen.h"

#include <algorithm>

#include "device/unit/acq_unit.h"
#include "grabix/attributes.h"

WordWindow computeWordWindow(const Rect& window, u32 bytesPerPixel, u32 zones, Status& status)
{
    constexpr u64 wordSize = 8, largestValue = 0xFFFFFE;
    const u64 begin = u64{window.left} * bytesPerPixel;
    const u64 end = begin + u64{window.width} * bytesPerPixel;
    const u64 height = u64{window.height} * zones;
    const u64 firstWord = begin / wordSize, endWord = (end + wordSize - 1) / wordSize;
    const u64 words = endWord - firstWord;
    if (begin == end || height == 0 || std::max({u64{window.top}, height, firstWord, words}) > largestValue) {
        status.fail(GRABIX_ERROR_ROI_TOO_LARGE);
        return {};
    }
    return {window.top,
            static_cast<u32>(height),
            static_cast<u32>(firstWord),
            static_cast<u32>(words),
            static_cast<u32>(begin % wordSize),
            static_cast<u32>(endWord * wordSize - end)};
}

WordWindow ThirdGenBasedROI::computeWordWindow(const Rect& window, Status& status) const
{
    const u32 bytesPerPixel = unit_.getAttributeU32(IMG_ATTR_BYTESPERPIXEL, status);
    const bool interleaved{unit_.attributeOrZero<Bool32>(IMG_ATTR_INTERLEAVE_Y_ZONES)};
    const u32 zones = interleaved ? unit_.attributeOrZero<u32>(IMG_ATTR_NUM_CAMERA_Y_ZONES) : 1;
    return ::computeWordWindow(window, bytesPerPixel, zones, status);
}

void ThirdGenBasedROI::configure(const Rect& window, Status& status)
{
    if (status.failed()) return;
    computeWordWindow(window, status);
    if (status.ok()) window_ = window;
}

void ThirdGenBasedROI::commit(Status& status)
{
    if (status.failed()) return;
    const WordWindow w = computeWordWindow(window_, status);
    if (status.failed()) return;
    kernelProgramROIThirdGen(unit_.device(), unit_.getChannel(), w.top, w.height, w.firstWord, w.words,
                             w.skippedLeadingBytes, w.skippedTrailingBytes, status);
}

Rect ThirdGenBasedROI::coerce(const Rect& window) const
{
    const u32 bytesPerPixel = unit_.attributeOrZero<u32>(IMG_ATTR_BYTESPERPIXEL);
    const u32 fewestBytes = unit_.attributeOrZero<u32>(IMG_ATTR_MIN_COUNTER_RECT_WIDTH);
    if (bytesPerPixel == 0 || u64{window.width} * bytesPerPixel >= fewestBytes) return window;
    return Rect(window.left, fewestBytes / bytesPerPixel, window.top, window.height);
}
