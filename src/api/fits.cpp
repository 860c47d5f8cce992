// Exported functions that find the nearest region of interest or acquisition window that the camera's taps can deliver.
// Others read and write the stored region of interest without adjusting it.
#include "api/acquisition.h"
#include "api/export_frame.h"
#include "device/geometry/tap_geometry.h"
#include "device/unit/window_fit.h"
#include "grabix/grabix.h"
#include "grabix/tools.h"

namespace {

void report(const Rect& rect, u32* top, u32* left, u32* height, u32* width)
{
    if (top) *top = rect.top;
    if (left) *left = rect.left;
    if (height) *height = rect.height;
    if (width) *width = rect.width;
}

Rect fitRegion(const GrabixAcqUnit& unit, const Rect& wanted, u32 mode, Status& status)
{
    constexpr bool offsetsFirst = false;
    const u32 verticalScale = unit.getAttributeU32(IMG_ATTR_VSCALE, status);
    const u32 horizontalScale = unit.getAttributeU32(IMG_ATTR_HSCALE, status);
    const Rect window = unit.getAttributeRect(IMG_ATTR_ACQWINDOW_RECT, status);
    if (status.failed()) return {};
    return unit.taps().fitROI(wanted, window, horizontalScale, verticalScale, mode != GRABIX_FIT_SMALLER, offsetsFirst,
                              status);
}

} // namespace

EXPORT int32_t grabixuSessionConfigureROIInternal(uint32_t session, uint32_t top, uint32_t left, uint32_t height,
                                                  uint32_t width)
{
    return withUnit(session, [&](GrabixAcqUnit& unit, Status& status) {
        unit.setAttributeRect(IMG_ATTR_USER_RECT_INTERNAL, Rect(left, width, top, height), status);
    });
}

EXPORT int32_t grabixuSessionGetROIInternal(uint32_t session, uint32_t* top, uint32_t* left, uint32_t* height,
                                            uint32_t* width)
{
    return withUnit(session, [&](GrabixAcqUnit& unit, Status& status) {
        report(unit.getAttributeRect(IMG_ATTR_USER_RECT_INTERNAL, status), top, left, height, width);
    });
}

EXPORT int32_t imgSessionFitROI(uint32_t session, uint32_t mode, uint32_t top, uint32_t left, uint32_t height,
                                uint32_t width, uint32_t* fittedTop, uint32_t* fittedLeft, uint32_t* fittedHeight,
                                uint32_t* fittedWidth)
{
    return withUnit(session, [&](GrabixAcqUnit& unit, Status& status) {
        const Rect fitted = fitRegion(unit, Rect(left, width, top, height), mode, status);
        report(fitted, fittedTop, fittedLeft, fittedHeight, fittedWidth);
    });
}

EXPORT int32_t grabixuSessionFitAcqWindow(uint32_t session, uint32_t mode, uint32_t offsetsFirst, uint32_t top,
                                          uint32_t left, uint32_t height, uint32_t width, uint32_t* fittedTop,
                                          uint32_t* fittedLeft, uint32_t* fittedHeight, uint32_t* fittedWidth)
{
    return withUnit(session, [&](GrabixAcqUnit& unit, Status& status) {
        // fitUserWindow() writes to the attributes of the window for a moment. While a setup is committed, they would
        // ignore that.
        prepareSetup(unit, OldSetup::drop, status);
        const WindowFit how = {.larger = mode != GRABIX_FIT_SMALLER, .offsetsFirst = offsetsFirst != 0};
        const Rect fitted = fitUserWindow(unit, Rect(left, width, top, height), how, status);
        report(fitted, fittedTop, fittedLeft, fittedHeight, fittedWidth);
    });
}
