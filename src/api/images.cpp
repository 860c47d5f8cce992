// Images of a session as files.
#include <algorithm>

#include "api/export_frame.h"
#include "grabix/grabix.h"
#include "imageservices/image.h"
#include "runtime/image_services.h"

namespace {

struct PixelForm {
    u32 bits, kind;
};

PixelForm pixelForm(const GrabixAcqUnit& unit, u32 colorRepresentation, Status& status)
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
    case 7: return {8, greyBuffer};
    case 8:
    case 9:
    case 10:
    case 11:
    case 14: return {16, greyBuffer};
    case 17: {
        constexpr u32 colorCamera = 6;
        const u32 bits = unit.getAttributeU32(IMG_ATTR_BITSPERPIXEL, status);
        const bool isColor = bits >= 24 && unit.getAttributeU32(IMG_ATTR_CAMERATYPE, status) == colorCamera;
        return {bits, isColor ? packedColorBuffer : greyBuffer};
    }
    case 18: return {10, greyBuffer};
    default: return {0, colorRepresentation};
    }
}

} // namespace

// The board is free again while the file is written.
EXPORT int32_t imgSessionSaveBufferEx(uint32_t session, void* buffer, const char* fileName)
{
    const StoreCall store;
    PixelForm form{};
    u32 rowPixels = 0, height = 0;
    DriverBufferRef memory; // another thread may end the acquisition meanwhile
    const i32 result = withUnit(session, [&](GrabixAcqUnit& unit, Status& status) {
        form = pixelForm(unit, unit.getAttributeU32(IMG_ATTR_COLOR_IMAGE_REP, status), status);
        rowPixels = unit.getAttributeU32(IMG_ATTR_ROWPIXELS, status);
        height = unit.getAttributeU32(IMG_ATTR_ROI_HEIGHT, status);
        const u64 pixelSize = (u64{form.bits} + 7) / 8;
        const u64 pixels = std::min(u64{rowPixels} * height, u64{1} << 32); // more than any buffer holds
        memory = findDriverBuffer(reinterpret_cast<u64>(buffer), pixels * pixelSize, status);
        // Only a buffer of known size may have wider pixels than the session, as a decoded image has. A form without
        // bits is for the image services to refuse.
        const u32 present = unit.getAttributeU32(IMG_ATTR_BYTESPERPIXEL, status);
        if (pixelSize != 0 && (pixelSize < present || (pixelSize > present && !memory)))
            status.fail(GRABIX_ERROR_BAD_COLOR_FORMAT);
    });
    if (result < 0) return result;
    return caught([&]() -> i32 {
        const auto save = findImageService<i32(const char*, const void*, u32, u32, u32, u32)>("Gen_SaveBuffer");
        if (!save) return GRABIX_ERROR_INSTALLATION_CORRUPT;
        return convertStatus(save(fileName, buffer, form.bits, form.kind, rowPixels, height));
    });
}
