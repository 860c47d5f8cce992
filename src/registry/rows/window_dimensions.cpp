// The offsets, the width and the height of the acquisition window and of the region of interest, each as an attribute
// of its own. image_rectangles.cpp has the attributes that store these rectangles.
#include "registry/managers/line_geometry_managers.h"
#include "registry/managers/region_managers.h"
#include "registry/rows/unit_rows.h"

namespace {

RedirectRectDimension windowSide(RectDimension side)
{
    return RedirectRectDimension(IMG_ATTR_ACQWINDOW_RECT, side);
}

AttributeRegistryRecord regionSide(AttributeName name, const char* displayName, RectDimension side)
{
    return attribute(name, displayName, 1, always, untilArmed, {on(allModels, UserRectDimension(side))});
}

AttributeRegistryRecord coercedRegionSide(AttributeName name, const char* displayName, RectDimension side)
{
    return attribute(name, displayName, 2, always, untilArmed, {on(allModels, AlignedUserRectDimension(side))});
}

// Only stored for camera files, without any other effect.
AttributeRegistryRecord referenceWindowSide(AttributeName name, const char* displayName)
{
    return attribute(name, displayName, 2, always, stateOpen, {on(analogGrabbers, Simple(0u))});
}

} // namespace

AttributeRows windowDimensionRows()
{
    using enum RectDimension;
    return {
        attribute(ID(IMG_ATTR_ACQWINDOW_LEFT_USER_ONLY), "Acquisition Window Left Offset", 1, always, untilArmed,
                  {on(Relup, AcqLeftOffsetRelup()), on(allModels & ~Relup, windowSide(left))}),
        attribute(ID(IMG_ATTR_ACQWINDOW_TOP_USER_ONLY), "Acquisition Window Top Offset", 1, always, untilArmed,
                  {on(Relup, AcqTopOffsetRelup()), on(colorAnalog, AcqTopOffsetSamsungAnalog()),
                   on(allModels & ~(Relup | colorAnalog), windowSide(top))}),
        attribute(ID(IMG_ATTR_ACQWINDOW_WIDTH), "Acquisition Window Width", 1, always, untilArmed,
                  {on(allModels, windowSide(width))}),
        attribute(ID(IMG_ATTR_ACQWINDOW_HEIGHT), "Acquisition Window Height", 1, always, untilArmed,
                  {on(allModels, windowSide(height))}),

        regionSide(ID(IMG_ATTR_ROI_LEFT), "Region Of Interest Left Offset", left),
        regionSide(ID(IMG_ATTR_ROI_TOP), "Region Of Interest Top Offset", top),
        regionSide(ID(IMG_ATTR_ROI_WIDTH), "Region Of Interest Width", width),
        regionSide(ID(IMG_ATTR_ROI_HEIGHT), "Region Of Interest Height", height),

        coercedRegionSide(ID(IMG_ATTR_ROI_LEFT_COERCED), "Region Of Interest Coerced Left Offset", left),
        coercedRegionSide(ID(IMG_ATTR_ROI_TOP_COERCED), "Region Of Interest Coerced Top Offset", top),
        coercedRegionSide(ID(IMG_ATTR_ROI_WIDTH_COERCED), "Region Of Interest Coerced Width", width),
        coercedRegionSide(ID(IMG_ATTR_ROI_HEIGHT_COERCED), "Region Of Interest Coerced Height", height),

        // How a region of interest is adjusted to what the taps can deliver: whether it is enlarged instead of reduced,
        // and whether it is moved first, and resized only if that isn't enough.
        attribute(ID(IMG_ATTR_ROI_COMPATIBILITY_FIT_LARGER), "Region Of Interest Compatibility Fit Larger", 8, always,
                  untilArmed, {on(allModels, Simple(false))}),
        attribute(ID(IMG_ATTR_ROI_COMPATIBILITY_OFFSETS_FIRST), "Region Of Interest Compatibility Offsets First", 8,
                  always, untilArmed, {on(allModels, Simple(false))}),

        referenceWindowSide(ID(IMG_ATTR_ACQWINDOW_LEFT_REF), "Acquisition Window Left Offset Reference"),
        referenceWindowSide(ID(IMG_ATTR_ACQWINDOW_TOP_REF), "Acquisition Window Top Offset Reference"),
        referenceWindowSide(ID(IMG_ATTR_ACQWINDOW_WIDTH_REF), "Acquisition Window Width Reference"),
        referenceWindowSide(ID(IMG_ATTR_ACQWINDOW_HEIGHT_REF), "Acquisition Window Height Reference"),
    };
}
