// The rectangles of a unit. The constructor of Rect expects left, width, top and height, in this order.
#include "registry/managers/region_managers.h"
#include "registry/managers/sensor_managers.h"
#include "registry/rows/unit_rows.h"

namespace {

// The start value of the largest image for second-generation models. The rectangle begins at the
// corner 0, 0, so a row needs to give only the size. The check is part of the return type, which
// is why the third generation has a function of its own.
Simple<Rect, ValidMaxImageRectSecondGen> largestSecondGen(u32 width, u32 height)
{
    // For 780 and 525 this makes Rect(0, 780, 0, 525). Width and height are the second and fourth
    // arguments; as neighbors they would set the top instead.
    return Simple(Rect(0, width, 0, height), ValidMaxImageRectSecondGen());
}

// Same start value as largestSecondGen, but a new size is checked by the rules of the third
// generation.
Simple<Rect, ValidMaxImageRectThirdGen> largestThirdGen(u32 width, u32 height)
{
    // The size of the multi-tap grabbers, 1280 by 1024, becomes Rect(0, 1280, 0, 1024).
    return Simple(Rect(0, width, 0, height), ValidMaxImageRectThirdGen());
}

} // namespace

// The rectangles build on each other: the maximum before the aspect ratio comes first, and the
// maximum image redirects to it, except on monochrome analog models, where a manager supplies it.
AttributeRows imageRectangleRows()
{
    // A start window has to fit into the maximum of its model. On `colorAnalog`, 113 + 640 = 753
    // is within 780, and 11 + 480 = 491 is within 525. The digital grabbers start with a window as
    // large as their maximum, so both numbers must be changed together.
    return {
        attribute(ID(IMG_ATTR_MAX_IMAGE_PRE_ASPECT_RATIO), "Maximum Image Rectangle Before Aspect Ratio", 8, always,
                  stateOpen,
                  {on(analogGrabbers, largestSecondGen(780, 525)), on(parallelDigital, largestSecondGen(1300, 1030)),
                   on(group1CameraLink, largestSecondGen(512, 512)), on(twoTapGrabbers, largestThirdGen(1004, 1004)),
                   on(multiTapGrabbers, largestThirdGen(1280, 1024)), on(Sorvik, SorvikMaxImageRect())}),
        attribute(ID(IMG_ATTR_MAX_IMAGE_RECT), "Maximum Image Rectangle", 8, always, stateOpen,
                  {on(monochromeAnalog, PostAspectRatioMaxRect()),
                   on(allModels & ~monochromeAnalog, Redirect<Rect>(IMG_ATTR_MAX_IMAGE_PRE_ASPECT_RATIO))}),
        attribute(ID(IMG_ATTR_SYNC_RECT), "Sync Rectangle", 8, always, never,
                  {on(frameGrabbers, SyncRect()), on(Sorvik, SorvikSyncRect())}),
        attribute(ID(IMG_ATTR_ACQWINDOW_RECT), "Acquisition Window Rectangle", 8, always, untilArmed,
                  {on(colorAnalog, AcqWindowRect(Rect(113, 640, 11, 480))),
                   on(Relup, AcqWindowRect(Rect(122, 640, 19, 480))),
                   on(group1Analog, AcqWindowRect(Rect(120, 640, 21, 480))),
                   on(parallelDigital, AcqWindowRect(Rect(0, 1300, 0, 1030))),
                   on(group1CameraLink, AcqWindowRect(Rect(0, 512, 0, 512))),
                   on(twoTapGrabbers, AcqWindowRect(Rect(0, 1004, 0, 1004))),
                   on(multiTapGrabbers, AcqWindowRect(Rect(0, 1280, 0, 1024))), on(Sorvik, AcqWindowRect())}),
        attribute(ID(IMG_ATTR_USER_RECT), "User Rectangle", 8, always, untilArmed, {on(allModels, UserRect())}),
        attribute(ID(IMG_ATTR_USER_RECT_INTERNAL), "User Rectangle Internal", 8, always, untilArmed,
                  {on(allModels, Simple(unsetUserRect))}),
    };
}
