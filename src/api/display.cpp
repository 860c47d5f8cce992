// Draws images in X11 windows and pixmaps. These functions don't need a board.
#include "api/export_frame.h"
#include "grabix/images.h"
#include "platform/canvas.h"

namespace {

// Returns the rows of the area that is to be drawn. Each row of the buffer has area.left + area.width pixels.
PixelRows findRows(const void* buffer, const Rect& area, u32 flags, Status& status)
{
    if (!buffer) status.fail(GRABIX_ERROR_BUFFER_NOT_CONFIGURED);
    u32 bytesPerPixel = 1;
    switch (flags & ~GRABIX_PLOT_BOTTOM_UP) {
    case GRABIX_PLOT_GREY:
    case 8:
    case 16:
    case 32:
    case 64: break;
    case GRABIX_PLOT_COLOR_24: bytesPerPixel = 3; break;
    case GRABIX_PLOT_COLOR_32: bytesPerPixel = 4; break;
    default: status.fail(GRABIX_ERROR_BAD_DISPLAY_TYPE);
    }
    if (status.failed() || area.isEmpty()) return {};
    const bool bottomUp = flags & GRABIX_PLOT_BOTTOM_UP;
    const i64 rowBytes = (i64{area.left} + area.width) * bytesPerPixel;
    const u64 uppermost = u64{area.top} + (bottomUp ? area.height - 1 : 0);
    const u8* const first = static_cast<const u8*>(buffer) + uppermost * rowBytes + u64{area.left} * bytesPerPixel;
    return {first, bottomUp ? -rowBytes : rowBytes, area.width, area.height, bytesPerPixel};
}

i32 draw(Canvas& canvas, const PixelRows& rows, i32 x, i32 y)
{
    if (!canvas.hasTrueColor()) return GRABIX_ERROR_BAD_DISPLAY_TYPE;
    return canvas.draw(rows, x, y) ? 0 : GRABIX_ERROR_BAD_WINDOW_HANDLE;
}

} // namespace

EXPORT int32_t imgPlot2(void* window, const void* buffer, uint32_t left, uint32_t top, uint32_t width, uint32_t height,
                        int32_t x, int32_t y, uint32_t flags)
{
    if (!window) return GRABIX_ERROR_BAD_WINDOW_HANDLE;
    return catchExceptions([&]() -> i32 {
        const auto canvas = Canvas::open(reinterpret_cast<u64>(window));
        if (!canvas || !canvas->isWindow()) return GRABIX_ERROR_BAD_WINDOW_HANDLE;
        Status status;
        const PixelRows rows = findRows(buffer, Rect(left, width, top, height), flags, status);
        return status.failed() ? status.code() : draw(*canvas, rows, x, y);
    });
}

EXPORT int32_t imgPlotDC2(void* drawable, const void* buffer, uint32_t left, uint32_t top, uint32_t width,
                          uint32_t height, int32_t x, int32_t y, uint32_t flags)
{
    if (!drawable) return GRABIX_ERROR_BAD_WINDOW_HANDLE;
    return catchExceptions([&]() -> i32 {
        Status status;
        const PixelRows rows = findRows(buffer, Rect(left, width, top, height), flags, status);
        if (status.failed()) return status.code();
        const auto canvas = Canvas::open(reinterpret_cast<u64>(drawable));
        return canvas ? draw(*canvas, rows, x, y) : GRABIX_ERROR_BAD_WINDOW_HANDLE;
    });
}
