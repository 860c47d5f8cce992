// The type of the camera, and how the analog boards decode its video signal. `Tavik` and `Gorup` have a video decoder
// by Samsung. A unit sends these settings to the decoder when an acquisition is set up.
#include "registry/rows/unit_rows.h"

namespace {

template <class Manager>
AttributeRegistryRecord decoder(AttributeName name, const char* displayName, Manager manager)
{
    return attribute(name, displayName, 8, always, stateOpen, {on(colorAnalog, std::move(manager))});
}

// One of several modes of the decoder, from 0 to `highest`.
AttributeRegistryRecord decoderChoice(AttributeName name, const char* displayName, u32 initially, u32 highest,
                                      i32 error)
{
    return decoder(name, displayName, Simple(initially, InRange(0u, highest, error)));
}

// The position in a line at which one of the decoder's signals begins or ends.
AttributeRegistryRecord decoderOffset(AttributeName name, const char* displayName, u32 initially, i32 error)
{
    return decoderChoice(name, displayName, initially, 255, error);
}

AttributeRegistryRecord decoderSwitch(AttributeName name, const char* displayName, bool initially)
{
    return decoder(name, displayName, Simple(initially));
}

} // namespace

AttributeRows videoDecoderRows()
{
    constexpr u32 digitalCamera = 6;
    return {
        attribute(ID(IMG_ATTR_CAMERATYPE), "Camera Type", 8, always, stateOpen,
                  {on(analogGrabbers, Simple(0u, InRange(0u, 17u, GRABIX_ERROR_CAMERA_TYPE_UNSUPPORTED))),
                   on(allModels & ~analogGrabbers, only(digitalCamera, GRABIX_ERROR_CAMERA_TYPE_UNSUPPORTED))}),
        attribute(ID(IMG_ATTR_RAW_ADC), "Raw ADC Data", 2, always, stateOpen, {on(colorAnalog, Simple(0u))}),
        attribute(ID(IMG_ATTR_DISABLE_ANALOG_LPF), "9 MHz Low Pass Filter", 8, always, stateOpen,
                  {on(group1Analog, Simple(true))}),

        // ---- Input and lines.
        attribute(ID(IMG_ATTR_SAMSUNG_INPUT_SELECT), "Samsung Input Channel Select", 8, always, stateOpen,
                  {on(Tavik, only(0u, GRABIX_ERROR_BAD_CONNECTOR)),
                   on(Gorup, Simple(0u, InRange(0u, 3u, GRABIX_ERROR_BAD_CONNECTOR)))}),
        decoderChoice(ID(IMG_ATTR_SAMSUNG_PIXEL_SAMPLE_RATE), "Samsung Pixel Sample Rate", 0, 1,
                      GRABIX_ERROR_BAD_SAMPLING_RATE),
        decoderChoice(ID(IMG_ATTR_SAMSUNG_TRACKING_SPEED), "Samsung Tracking Speed", 1, 3,
                      GRABIX_ERROR_BAD_TRACKING_SPEED),
        decoderChoice(ID(IMG_ATTR_SAMSUNG_VSYNC_EDGE), "Samsung Vertical Sync Edge", 0, 1, GRABIX_ERROR_BAD_VSYNC_EDGE),
        // Compatibility: applications can see this misspelled name.
        decoderSwitch(ID(IMG_ATTR_SAMSUNG_VERT_END_LINE9), "Samsung Verical End Line 9", false),
        decoderChoice(ID(IMG_ATTR_SAMSUNG_DROP_LINES), "Samsung Vertical Sync Line Dropping", 0, 1,
                      GRABIX_ERROR_BAD_LINE_DROPPING),
        decoderChoice(ID(IMG_ATTR_SAMSUNG_FIRST_SCALE), "Samsung First Scaled Line", 0, 1,
                      GRABIX_ERROR_BAD_START_FIELD),
        decoderOffset(ID(IMG_ATTR_SAMSUNG_HAV_BEGIN), "Samsung Horizontal Active Video Flag Begin Offset", 16,
                      GRABIX_ERROR_BAD_ACTIVE_VIDEO_OFFSET),
        decoderOffset(ID(IMG_ATTR_SAMSUNG_HAV_END), "Samsung Horizontal Active Video Flag End Offset", 24,
                      GRABIX_ERROR_BAD_ACTIVE_VIDEO_OFFSET),
        decoderOffset(ID(IMG_ATTR_SAMSUNG_HS1_BEGIN), "Samsung Horizontal Sync 1 Begin Offset", 76,
                      GRABIX_ERROR_BAD_HSYNC_1_OFFSET),
        decoderOffset(ID(IMG_ATTR_SAMSUNG_HS1_END), "Samsung Horizontal Sync 1 End Offset", 0,
                      GRABIX_ERROR_BAD_HSYNC_1_OFFSET),
        decoderOffset(ID(IMG_ATTR_SAMSUNG_HS2_BEGIN), "Samsung Horizontal Sync 2 Begin Offset", 0,
                      GRABIX_ERROR_BAD_HSYNC_2_OFFSET),
        decoderOffset(ID(IMG_ATTR_SAMSUNG_HS2_END), "Samsung Horizontal Sync 2 End Offset", 0,
                      GRABIX_ERROR_BAD_HSYNC_2_OFFSET),

        // ---- Brightness.
        decoderChoice(ID(IMG_ATTR_SAMSUNG_LUMA_GAIN_CNTRL), "Samsung Luminance Gain", 0, 1,
                      GRABIX_ERROR_BAD_LUMA_GAIN_CONTROL),
        decoderSwitch(ID(IMG_ATTR_SAMSUNG_LUMA_HIGH_GAIN), "Samsung High Luminance Gain", true),
        decoderChoice(ID(IMG_ATTR_SAMSUNG_SET_LUMA_COMB_COEF), "Samsung Luminance Comb Coefficients", 1, 1,
                      GRABIX_ERROR_BAD_CHROMA_COMB_COEFFICIENTS),

        // ---- Color.
        // Compatibility: applications can see this misspelled name.
        decoderChoice(ID(IMG_ATTR_SAMSUNG_IF_CHROMA), "Samsing IF Compensation", 0, 3,
                      GRABIX_ERROR_BAD_CHROMA_COMPENSATION),
        decoderChoice(ID(IMG_ATTR_SAMSUNG_SET_CHROMA_COMB_COEF), "Samsung Chrominance Comb Coefficients", 1, 1,
                      GRABIX_ERROR_BAD_CHROMA_COMB_COEFFICIENTS),
        decoderSwitch(ID(IMG_ATTR_SAMSUNG_SAT_CTRL_GAIN), "Samsung Saturation Control Gain", true),
        decoderSwitch(ID(IMG_ATTR_SAMSUNG_ACCFRZ), "Samsung Chrominance Gain Tracking Freeze Control", false),
        decoderChoice(ID(IMG_ATTR_SAMSUNG_CGTC), "Samsung Chrominance Gain Time Constant", 2, 3,
                      GRABIX_ERROR_BAD_CHROMA_GAIN_TRACKING),
        decoderChoice(ID(IMG_ATTR_SAMSUNG_CHROMA_TRACK), "Samsung Chrominance Frequency Tracking", 0, 1,
                      GRABIX_ERROR_BAD_CHROMA_TRACKING),
        decoderChoice(ID(IMG_ATTR_SAMSUNG_CFTC), "Samsung Chrominance Frequency Tracking Control", 1, 3,
                      GRABIX_ERROR_BAD_CHROMA_FREQUENCY_TRACKING),
        decoderChoice(ID(IMG_ATTR_SAMSUNG_CDLY), "Samsung Chrominance Group Delay", 12, 15,
                      GRABIX_ERROR_BAD_GROUP_DELAY),
        decoderChoice(ID(IMG_ATTR_SAMSUNG_SCHCMP), "Samsung Phase Constant Compare", 0, 16,
                      GRABIX_ERROR_BAD_PHASE_CONSTANT),
        decoderSwitch(ID(IMG_ATTR_SAMSUNG_CDC_TRISTATE), "Samsung Chrominance Demodulation Control Tristate", false),

        // ---- Video standards.
        decoderSwitch(ID(IMG_ATTR_SAMSUNG_PALN), "Samsung PAL-N", true),
        decoderSwitch(ID(IMG_ATTR_SAMSUNG_PALM), "Samsung PAL-M", false),
        decoderSwitch(ID(IMG_ATTR_SAMSUNG_FSEC_ALWAYS), "Samsung SECAM Chrominance Frequency Demodulation Filter",
                      false),
        decoder(ID(IMG_ATTR_SAMSUNG_SECAM_DETECT), "Samsung SECAM Detection",
                Simple(2u, EqualToListElement({0, 2, 3}, GRABIX_ERROR_BAD_SECAM_DETECTION))),
        decoder(ID(IMG_ATTR_SAMSUNG_FSC_DETECT), "Samsung FSC Detection",
                Simple(3u, EqualToListElement({0, 2, 3}, GRABIX_ERROR_BAD_FSC_DETECTION))),
    };
}
