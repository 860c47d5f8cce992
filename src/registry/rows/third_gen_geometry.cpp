// Which part of a line the hardware can read, and which length a line in a buffer can have, both in bytes. For the
// third generation, also how the camera's taps share the image, and the test image that can replace the camera's image.
#include "registry/managers/tap_managers.h"
#include "registry/rows/unit_rows.h"

namespace {

AttributeRegistryRecord alignment(AttributeName name, const char* displayName, u32 secondGen, u32 thirdGen, u32 sorvik)
{
    return attribute(
        name, displayName, 8, always, never,
        {on(secondGeneration, Simple(secondGen)), on(thirdGenGrabbers, Simple(thirdGen)), on(Sorvik, Simple(sorvik))});
}

// The value must be in the list. If the firmware requires a certain value, only that one is valid.
auto capableAndOneOf(std::vector<u32> list, capability::Entry entry, i32 error)
{
    return MultiValidator(AllowedByFirmware(entry, error), EqualToListElement(std::move(list), error));
}

AttributeRegistryRecord zoneSetting(AttributeName name, const char* displayName, capability::Entry entry, i32 error,
                                    u32 multiTapDefault = 1)
{
    return attribute(name, displayName, 8, always, stateOpen,
                     {on(twoTapGrabbers, Simple(1u, capableAndOneOf({1, 2, 4}, entry, error))),
                      on(multiTapGrabbers, Simple(multiTapDefault, AllowedByFirmware(entry, error))),
                      on(Sorvik, Simple(1u, AllowedByFirmware(entry, error)))});
}

AttributeRegistryRecord chip(AttributeName name, const char* displayName)
{
    return attribute(name, displayName, 8, always, stateOpen,
                     {on(multiTapGrabbers, Simple(true)), on(twoTapGrabbers | Sorvik, Simple(false))});
}

} // namespace

AttributeRows thirdGenGeometryRows()
{
    const AllowedByFirmware capableTaps(capability::cameraTaps, GRABIX_ERROR_BAD_TAP_COUNT);
    const EqualToListElement oneOrTwo({1, 2}, GRABIX_ERROR_BAD_TAP_COUNT);

    return {
        alignment(ID(IMG_ATTR_COUNTER_RECT_LEFT_ALIGNMENT), "Counter Rectangle Left Alignment", 1, 1, 8),
        alignment(ID(IMG_ATTR_COUNTER_RECT_WIDTH_ALIGNMENT), "Counter Rectangle Width Alignment", 8, 1, 1),
        // Compatibility: applications can see this misspelled name.
        alignment(ID(IMG_ATTR_MIN_COUNTER_RECT_WIDTH), "Counter Rectangle Minumum Width", 16, 8, 8),
        alignment(ID(IMG_ATTR_DMA_TRANSFER_SIZE_ALIGNMENT), "DMA Transfer Size Alignment", 4, 1, 8),

        // ---- The camera's taps, in zones that lie side by side (X) or one above the other (Y).
        attribute(ID(IMG_ATTR_NUM_CAMERA_TAPS), "Number Of Camera Taps", 8, always, stateOpen,
                  {on(twoTapGrabbers, Simple(1u, ValidCameraTapCount(oneOrTwo, capableTaps))),
                   on(multiTapGrabbers, Simple(10u, capableTaps)), on(Sorvik, Simple(1u, capableTaps))}),
        attribute(ID(IMG_ATTR_NUM_TIME_SLOTS), "Number Of Time Slots", 8, always, stateOpen,
                  {on(thirdGenGrabbers,
                      Simple(1u, capableAndOneOf({1, 2}, capability::timeSlots, GRABIX_ERROR_BAD_TIME_SLOTS))),
                   on(Sorvik, Simple(1u, AllowedByFirmware(capability::timeSlots, GRABIX_ERROR_BAD_TIME_SLOTS)))}),
        zoneSetting(ID(IMG_ATTR_NUM_CAMERA_X_ZONES), "Number Of Camera X Zones", capability::xZones,
                    GRABIX_ERROR_BAD_X_ZONES),
        zoneSetting(ID(IMG_ATTR_NUM_CAMERA_TAPS_PER_X_ZONE), "Number Of Camera Taps Per X Zone",
                    capability::tapsPerXZone, GRABIX_ERROR_BAD_TAPS_PER_X_ZONE, 10),
        zoneSetting(ID(IMG_ATTR_NUM_CAMERA_Y_ZONES), "Number Of Y Zones", capability::yZones, GRABIX_ERROR_BAD_Y_ZONES),
        zoneSetting(ID(IMG_ATTR_NUM_CAMERA_TAPS_PER_Y_ZONE), "Number Of Camera Taps Per Y Zone",
                    capability::tapsPerYZone, GRABIX_ERROR_BAD_TAPS_PER_Y_ZONE),
        attribute(ID(IMG_ATTR_INTERLEAVE_Y_ZONES), "Interleave Y Zones", 8, always, stateOpen,
                  {on(thirdGenGrabbers, Simple(false))}),
        // Where the pixels of a zone begin: 0 = on the left or at the top, 1 = at both ends, 4 = on the right.
        attribute(ID(IMG_ATTR_X_ZONE_PIXEL_EXTRACTOR), "X Zone Pixel Extractor", 8, always, stateOpen,
                  {on(thirdGeneration, Simple(0u, EqualToListElement({0, 1, 4}, GRABIX_ERROR_BAD_PIXEL_EXTRACTOR)))}),
        attribute(ID(IMG_ATTR_Y_ZONE_PIXEL_EXTRACTOR), "Y Zone Pixel Extractor", 8, always, stateOpen,
                  {on(thirdGeneration, only(0u, GRABIX_ERROR_BAD_PIXEL_EXTRACTOR))}),

        // ---- Circuits that the camera needs, or that must be disabled for it.
        chip(ID(IMG_ATTR_NEED_Y_CHIP), "Need Y Chip"),
        chip(ID(IMG_ATTR_NEED_Z_CHIP), "Need Z Chip"),
        attribute(ID(IMG_ATTR_DISABLE_IORDY), "Disable IORdy Circuit", 8, always, stateOpen,
                  {on(secondGeneration, Simple(false))}),

        // ---- The test image: 0 = the camera's own image, 1 to 6 = a test pattern.
        attribute(ID(IMG_ATTR_TEST_IMAGE_TYPE), "Test Image Type", 8, always, untilArmed,
                  {on(thirdGeneration, Simple(0u, ValidTestImageType()))}),
        attribute(ID(IMG_ATTR_TEST_IMAGE_FRAME_BLANKING), "Test Image Frame Blanking", 8, always, untilArmed,
                  {on(thirdGeneration, Simple(100u))}),
        attribute(ID(IMG_ATTR_TEST_IMAGE_LINE_BLANKING), "Test Image Line Blanking", 8, always, untilArmed,
                  {on(thirdGeneration, Simple(100u))}),

        attribute(ID(IMG_ATTR_NUM_POST_TRIGGER_BUFFERS), "Number Of Post Trigger Buffers", 1, always, untilArmed,
                  {on(thirdGenGrabbers, Simple(0u, MaximumBound(0xFFFFFFu, GRABIX_ERROR_BAD_POST_TRIGGER_BUFFERS)))}),
    };
}
