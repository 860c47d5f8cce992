// Saves images of a session in files.
#include <algorithm>

#include "api/export_frame.h"
#include "grabix/grabix.h"
#include "imageservices/image.h"
#include "runtime/image_services.h"

namespace {

struct PixelFormat {
    u32 bits, kind;
};

PixelFormat findPixelFormat(const GrabixAcqUnit& unit, u32 colorRepresentation, Status& status)
{
    switch (colorRepresentation) {
    case 0:
    case 15:
    case 16: return {32, rgbBuffer};
    case 1:
    case 2:
    case 3:
    case 4:
    case 5:
    case 6:
    case 7: return {8, grayBuffer};
    case 8:
    case 9:
    case 10:
    case 11:
    case 14: return {16, grayBuffer};
    case 17: {
        constexpr u32 digitalCamera = 6;
        const u32 bits = unit.getAttributeU32(IMG_ATTR_BITSPERPIXEL, status);
        const bool isColor = bits >= 24 && unit.getAttributeU32(IMG_ATTR_CAMERATYPE, status) == digitalCamera;
        return {bits, isColor ? packedColorBuffer : grayBuffer};
    }
    case 18: return {10, grayBuffer};
    default: return {0, colorRepresentation};
    }
}

} // namespace

// The board is released before the file is written, so that other threads can use the board.
EXPORT int32_t imgSessionSaveBufferEx(uint32_t session, void* buffer, const char* fileName)
{
    const StoreCall store;
    PixelFormat format{};
    u32 rowPixels = 0, height = 0;
    DriverBufferRef memory; // keeps the image until the file is written, even if the buffer is freed meanwhile
    const i32 result = withUnit(session, [&](GrabixAcqUnit& unit, Status& status) {
        format = findPixelFormat(unit, unit.getAttributeU32(IMG_ATTR_COLOR_IMAGE_REP, status), status);
        rowPixels = unit.getAttributeU32(IMG_ATTR_ROWPIXELS, status);
        height = unit.getAttributeU32(IMG_ATTR_ROI_HEIGHT, status);
        const u64 pixelSize = (u64{format.bits} + 7) / 8;
        const u64 pixels = std::min(u64{rowPixels} * height, u64{1} << 32); // limited to avoid an overflow below
        memory = findDriverBuffer(reinterpret_cast<u64>(buffer), pixels * pixelSize, status);
        // The file's pixels must not be smaller than those of the session. They may be larger, like those of a decoded
        // color image, but only if the library knows the size of the buffer. If the format is unknown, the size is 0,
        // and the image services reject the image.
        const u32 sessionPixelSize = unit.getAttributeU32(IMG_ATTR_BYTESPERPIXEL, status);
        if (pixelSize != 0 && (pixelSize < sessionPixelSize || (pixelSize > sessionPixelSize && !memory)))
            status.fail(GRABIX_ERROR_BAD_COLOR_FORMAT);
    });
    if (result < 0) return result;
    return catchExceptions([&]() -> i32 {
        const auto save = findImageService<i32(const char*, const void*, u32, u32, u32, u32)>("Gen_SaveBuffer");
        if (!save) return GRABIX_ERROR_INSTALLATION_CORRUPT;
        return convertStatus(save(fileName, buffer, format.bits, format.kind, rowPixels, height));
    });
}
