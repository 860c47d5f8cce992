// Tests managers that only need other attributes of their unit. The test units have just these attributes.
#include <gtest/gtest.h>

#include "registry/managers/line_geometry_managers.h"
#include "registry/managers/scan_mode_managers.h"
#include "tests/support/fake_unit.h"

TEST(RowPixels, FollowTheRegionByDefaultAndRejectSmallerValues)
{
    const struct {
        u32 width, alignment, written, bytesPerPixel, pixels, bytes;
        i32 configured;
    } cases[] = {
        {100, 0, unsetRowPixels, 4, 100, 400, 0},
        {100, 16, unsetRowPixels, 1, 112, 112, 0},
        {128, 64, unsetRowPixels, 1, 128, 128, 0},
        {100, 64, 104, 1, 104, 104, 0},
        {100, 0, 96, 1, 96, 96, GRABIX_ERROR_ROW_PIXELS_BELOW_ROI},
        {100, 0, unsetRowPixels, 1, 100, 100, GRABIX_ERROR_ROW_PIXELS_NOT_ALIGNED},
        {100, 0, 0x40000000, 4, 0x40000000, 0, GRABIX_ERROR_ROW_PIXELS_NOT_ALIGNED}, // 4 GB overflow to 0
    };
    for (const auto& c : cases) {
        FakeUnit unit({attributeWith(IMG_ATTR_ROI_WIDTH, Simple(c.width)),
                       attributeWith(IMG_ATTR_BYTESPERPIXEL, Simple(c.bytesPerPixel)),
                       attributeWith(IMG_ATTR_ROWPIXELS_ALIGNMENT, Simple(c.alignment)),
                       attributeWith(IMG_ATTR_DMA_TRANSFER_SIZE_ALIGNMENT, Simple(8u)),
                       attributeWith(IMG_ATTR_ROWPIXELS_INTERNAL, Simple(unsetRowPixels)),
                       attributeWith(IMG_ATTR_ROWPIXELS, RowPixels()), attributeWith(IMG_ATTR_ROWBYTES, RowBytes())});
        EXPECT_EQ(unit.write(IMG_ATTR_ROWPIXELS, c.written), 0);
        EXPECT_EQ(unit.attributeOrZero<u32>(IMG_ATTR_ROWPIXELS), c.pixels);
        EXPECT_EQ(unit.attributeOrZero<u32>(IMG_ATTR_ROWBYTES), c.bytes);
        EXPECT_EQ(unit.configure(), c.configured) << c.pixels;
    }
}

TEST(RowBytes, RoundDownToWholePixels)
{
    FakeUnit unit({attributeWith(IMG_ATTR_BYTESPERPIXEL, Simple(2u)), attributeWith(IMG_ATTR_ROWPIXELS, Simple(0u)),
                   attributeWith(IMG_ATTR_ROWBYTES, RowBytes())});
    EXPECT_EQ(unit.write(IMG_ATTR_ROWBYTES, 1001), 0);
    EXPECT_EQ(unit.attributeOrZero<u32>(IMG_ATTR_ROWPIXELS), 500u);

    unit.write(IMG_ATTR_BYTESPERPIXEL, 0);
    EXPECT_EQ(unit.write(IMG_ATTR_ROWBYTES, 1001), GRABIX_ERROR_BAD_BITS_PER_PIXEL);
    EXPECT_EQ(unit.attributeOrZero<u32>(IMG_ATTR_ROWPIXELS), 500u);
}

TEST(Scaling, RequiresASingleTap)
{
    for (const auto& [layout, scale, configured] :
         {std::tuple(0u, 2u, 0), {0u, 3u, GRABIX_ERROR_BAD_SCALE}, {1u, 2u, GRABIX_ERROR_BAD_SCALE}, {1u, 1u, 0}}) {
        FakeUnit unit({attributeWith(IMG_ATTR_TAP_DEMYSTIFY_TYPE, Simple(layout)),
                       attributeWith(IMG_ATTR_HSCALE, Scaling({1, 2}))});
        EXPECT_EQ(unit.write(IMG_ATTR_HSCALE, scale), 0);
        EXPECT_EQ(unit.configure(), configured) << layout << ", " << scale;
    }
}

TEST(AcqTopOffsetSamsungAnalog, ConvertsTheTopForEachCameraType)
{
    const struct {
        u32 cameraType, written, top, read;
        i32 status;
    } cases[] = {
        {0, 19, 11, 19, 0}, {8, 10, 2, 2, 0}, {1, 5, 5, 5, 0},
        {3, 20, 13, 20, 0}, {7, 6, 6, 6, 0},  {4, 20, 20, 20, GRABIX_ERROR_CAMERA_TYPE_UNSUPPORTED},
    };
    for (const auto& c : cases) {
        FakeUnit unit({attributeWith(IMG_ATTR_CAMERATYPE, Simple(c.cameraType)),
                       attributeWith(IMG_ATTR_ACQWINDOW_RECT, Simple(Rect(113, 640, 11, 480))),
                       attributeWith(IMG_ATTR_ACQWINDOW_TOP_USER_ONLY, AcqTopOffsetSamsungAnalog())});
        EXPECT_EQ(unit.write(IMG_ATTR_ACQWINDOW_TOP_USER_ONLY, c.written), c.status);
        EXPECT_EQ(unit.attributeOrZero<Rect>(IMG_ATTR_ACQWINDOW_RECT), Rect(113, 640, c.top, 480));
        EXPECT_EQ(unit.attributeOrZero<u32>(IMG_ATTR_ACQWINDOW_TOP_USER_ONLY), c.read) << c.cameraType;
    }
}

TEST(ScanMode, ChangesTheWindowHeightOnlyForInterlacedVideo)
{
    FakeUnit unit({attributeWith(IMG_ATTR_ACQWINDOW_HEIGHT, Simple(480u)),
                   attributeWith(IMG_ATTR_INTERLACED_CAPABLE, Simple(true)),
                   attributeWith(IMG_ATTR_LOCK_SELECT, Simple(lockToVideo)),
                   attributeWith(IMG_ATTR_INTERLACED, Interlaced(true)),
                   attributeWith(IMG_ATTR_FRAME_FIELD_INTERNAL, FrameFieldInternal(frameMode)),
                   attributeWith(IMG_ATTR_FRAME_FIELD_USER_ONLY, FrameFieldUserOnly()),
                   attributeWith(IMG_ATTR_ACQUIRE_FIELD, AcquireField(1))});
    const struct {
        u32 lock, mode, field;
        u32 modeRead, height, fieldRead;
        i32 configured;
    } steps[] = {
        {lockToVideo, fieldMode, 3, fieldMode, 240, 3, 0},
        {lockToVideo, fieldMode, 4, fieldMode, 240, 4, GRABIX_ERROR_BAD_ACQUIRE_FIELD},
        {lockToVideo, frameMode, 1, frameMode, 480, 1, 0},
        {lockToVideo, frameMode, 2, frameMode, 480, 2, GRABIX_ERROR_BAD_ACQUIRE_FIELD},
        {lockToVideo, 2, 1, 2, 480, 1, GRABIX_ERROR_BAD_FRAME_FIELD},
        {lockToVideo, fieldMode, 1, fieldMode, 480, 1, 0},
        {lockToExternal, frameMode, 1, fieldMode, 480, 2, 0},
    };
    for (const auto& s : steps) {
        unit.write(IMG_ATTR_LOCK_SELECT, s.lock);
        unit.write(IMG_ATTR_FRAME_FIELD_USER_ONLY, s.mode);
        unit.write(IMG_ATTR_ACQUIRE_FIELD, s.field);
        EXPECT_EQ(unit.attributeOrZero<u32>(IMG_ATTR_FRAME_FIELD_USER_ONLY), s.modeRead);
        EXPECT_EQ(unit.attributeOrZero<u32>(IMG_ATTR_ACQWINDOW_HEIGHT), s.height);
        EXPECT_EQ(unit.attributeOrZero<u32>(IMG_ATTR_ACQUIRE_FIELD), s.fieldRead);
        EXPECT_EQ(unit.configure(), s.configured) << &s - steps;
    }
}
