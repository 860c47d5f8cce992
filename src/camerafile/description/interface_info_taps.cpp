// Copies the taps of a section to a unit, and back. A section has a TapCode for each tap. A unit has a layout for all
// taps together, and a rectangle and a first data lane for each tap.
#include "attributes/attribute.h"
#include "camerafile/description/interface_info.h"
#include "device/geometry/tap_geometry.h"
#include "device/unit/acq_unit.h"

namespace camerafile {

namespace {

// Reads and writes attributes of the unit. Each access is tried even after an error, and `status` keeps the first
// error.
struct Attributes {
    const AttributeOwner& unit;
    Status& status;

    template <class T>
    T get(u32 id) const
    {
        Status step;
        const T value = getAttributeValue<T>(unit, id, step);
        status.merge(step);
        return value;
    }

    template <class T>
    void set(u32 id, const T& value) const
    {
        Status step;
        setAttributeValue(unit, id, value, step);
        status.merge(step);
    }

    TapLayout layout() const { return TapLayout{get<u32>(IMG_ATTR_TAP_DEMYSTIFY_TYPE)}; }
    u32 lane(u32 tap) const { return firstLane(tap, get<u32>(tapIds[tap].firstDataLane)); }
};

TapLayout layoutOf(const InterfaceInfo& section)
{
    const u32 code = section.tapCodes[0], taps = section.countTaps();
    if (code == tapUnused || code > tapOctHorizontal8) return TapLayout::Normal;
    if (code == tapNormal && section.stacked) return TapLayout::Stacked;
    if (code == tapAdjacent && taps == 4) return TapLayout::SplitAdjacent;
    if (code <= tapAdjacent) return taps > 1 ? TapLayout::Adjacent : TapLayout::Normal;
    if (code <= tapHalfBottom) return TapLayout::TopBottom;
    if (code <= tapHalfRight) return TapLayout::LeftRight;
    if (code <= tapQuadBottomRight) return TapLayout::FourQuadrant;
    return code >= tapQuadVertical1 && code < tapOctHorizontal1 ? TapLayout::LeftRight : TapLayout::TopBottom;
}

Rect computeValidRect(TapLayout layout, u32 tap, u32 taps, const Rect& image)
{
    const u32 halfWidth = image.width / 2, halfHeight = image.height / 2;
    switch (layout) {
    case TapLayout::LeftRight: return {tap * (image.width / taps), image.width / taps, 0, image.height};
    case TapLayout::TopBottom: return {0, image.width, tap * (image.height / taps), image.height / taps};
    case TapLayout::SplitAdjacent: return {tap < taps / 2 ? 0 : halfWidth, halfWidth, 0, image.height};
    case TapLayout::FourQuadrant: return {tap % 2 * halfWidth, halfWidth, tap / 2 * halfHeight, halfHeight};
    default: return image;
    }
}

// With two taps of more than 8 bits, each tap takes two data lanes, and must begin on an even one. Taps that deliver
// halves of the image always get the lanes 0 and 2. Other taps are moved from an odd lane to the next one.
void alignLanes(const Attributes& attributes, TapLayout layout, u32 taps)
{
    const bool halves = layout == TapLayout::LeftRight || layout == TapLayout::TopBottom;
    if (!halves && layout != TapLayout::Adjacent && layout != TapLayout::Stacked) return;
    if (attributes.get<u32>(IMG_ATTR_BITSPERPIXEL) <= 8 || taps != 2) return;
    for (const u32 tap : {0, 1}) {
        const u32 lane = halves ? tap : attributes.lane(tap);
        attributes.set(tapIds[tap].firstDataLane, lane + lane % 2);
    }
}

void applyLayout(const Attributes& attributes, TapLayout layout, u32 taps)
{
    for (const TapIds& ids : tapIds) attributes.set(ids.validRect, Rect());
    if (u32(layout) >= tapLayouts) return;
    attributes.set(IMG_ATTR_TAP_DEMYSTIFY_TYPE, u32(layout));
    const Rect image = attributes.get<Rect>(IMG_ATTR_MAX_IMAGE_RECT);
    const u32 rects = layout == TapLayout::Normal ? 1 : layout == TapLayout::FourQuadrant ? 4 : taps;
    for (u32 tap = 0; tap < rects; ++tap)
        attributes.set(tapIds[tap].validRect, computeValidRect(layout, tap, taps, image));
    if (layout == TapLayout::Stacked) attributes.set(IMG_ATTR_INTERLACED, Bool32());
    alignLanes(attributes, layout, taps);
}

} // namespace

void InterfaceInfo::captureTaps(const GrabixAcqUnit& unit, Status& status)
{
    const Attributes attributes{unit, status};
    const u32 taps = TapDemystify::countTaps(unit);
    const TapLayout layout = attributes.layout();
    const auto fill = [&](u32 count, u32 code) { std::fill_n(tapCodes.begin(), count, code); };
    const auto fillByLane = [&](u32 count, u32 firstCode, u32 codes) {
        for (u32 tap = 0; tap < count; ++tap) {
            const u32 lane = attributes.lane(tap);
            tapCodes[tap] = firstCode + (lane < codes ? lane : tap);
        }
    };

    tapCodes = {};
    stacked = layout == TapLayout::Stacked;
    switch (layout) {
    case TapLayout::Normal: return fill(1, tapNormal);
    case TapLayout::Adjacent: return taps == 2 ? fill(2, tapAdjacent) : fill(4, tapNormal);
    case TapLayout::SplitAdjacent: return fill(4, tapAdjacent);
    case TapLayout::Stacked: return fill(taps, tapNormal);
    case TapLayout::LeftRight:
        if (taps != 2) return fillByLane(4, tapQuadVertical1, 4);
        tapCodes = {tapHalfLeft, tapHalfRight};
        break;
    case TapLayout::TopBottom:
        if (taps == 4) return fillByLane(4, tapQuadHorizontal1, 4);
        if (taps != 2) return fillByLane(taps, tapOctHorizontal1, 8);
        tapCodes = {tapHalfTop, tapHalfBottom};
        break;
    case TapLayout::FourQuadrant: tapCodes = {tapQuadTopLeft, tapQuadTopRight, tapQuadBottomLeft, tapQuadBottomRight};
    }
}

void InterfaceInfo::applyTapGeometry(GrabixAcqUnit& unit, Status& status) const
{
    const Attributes attributes{unit, status};
    const bool resizes = findValue<Rect>(IMG_ATTR_MAX_IMAGE_PRE_ASPECT_RATIO);
    if (countTaps() > 0)
        applyLayout(attributes, layoutOf(*this), countTaps());
    else if (resizes)
        applyLayout(attributes, attributes.layout(), TapDemystify::countTaps(unit));
    if (!resizes || findValue<Rect>(IMG_ATTR_ACQWINDOW_RECT)) return;

    const Rect window = attributes.get<Rect>(IMG_ATTR_ACQWINDOW_RECT);
    if (contains(attributes.get<Rect>(IMG_ATTR_MAX_IMAGE_RECT), window)) return;
    constexpr bool larger = false, offsetsFirst = false;
    Status fitting;
    const Rect fitted = unit.taps().fitAcquisitionWindow(window, larger, offsetsFirst, fitting);
    status.merge(fitting);
    if (fitting.ok()) attributes.set(IMG_ATTR_ACQWINDOW_RECT, fitted);
}

} // namespace camerafile
