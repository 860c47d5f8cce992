/*
 * Computes a complete register image for the decoder from a unit's attributes and the board's
 * calibration, and sends it in one request. The constructor of the image does all the work, in
 * steps that fill registers and leave the video standard, the input and the filter for later
 * steps. Errors are collected in the status while the computation goes on with fallback values.
 * Only the low eight bits of each register are sent, so negative codes arrive in two's complement.
 * The gains that the decoder can't apply to single colors are returned for the color path.
 */
#include "device/chips/video_decoder.h"

#include "device/chips/register_image.h"
#include "device/chips/rounding.h"
#include "grabix/attributes.h"

namespace {

struct Input {
    u32 code, whiteRow, blackRow; // the rows are indices in SamsungDecoderData::calibration
};

// Indexed by IMG_ATTR_SAMSUNG_INPUT_SELECT.
constexpr Input inputs[] = {{0, 0, 0}, {9, 1, 4}, {10, 2, 2}, {10, 2, 5}};

// `control` goes to register 15 and `selection` to register 24. Together they also select the
// entry in the contrast tables below.
struct LumaFilter {
    u32 control, selection;
};

// The first index is the bandwidth. The second one is 0 for a plain filter, 1 with the chroma trap, 2 with peaking, and
// 3 with both.
constexpr std::array<LumaFilter, 4> lumaFilters[] = {
    {{{0x00, 0x0C}, {0x04, 0x0C}, {0x00, 0x0C}, {0x04, 0x0C}}},
    {{{0x01, 0x14}, {0x05, 0x04}, {0x02, 0x14}, {0x07, 0x04}}},
    {{{0x0A, 0x10}, {0x0D, 0x30}, {0x0B, 0x10}, {0x0F, 0x10}}},
    {{{0x08, 0x80}, {0x0D, 0x40}, {0x0B, 0x80}, {0x0F, 0x50}}},
};

// How many steps the contrast register must rise to double the contrast. This depends on the filter, because each
// filter has a gain of its own. The column is computed from the filter's `control`, and the row from its `selection`.
// clang-format off
constexpr double contrastSteps[2][8] = {
    {136.9985,  88.0017, 122.9971, 102.9988,  91.0008, 118.003,  163.9916, 136.9987},
    { 91.0024,  91.0024,  91.0024,  91.0024, 121.9923, 121.9923, 121.9923, 121.9923},
};
// Used for filters with the chroma trap, except at full bandwidth. The last index is the same
// column as above.
constexpr double contrastStepsWithTrap[3][2][2][8] = { // indexed by selection, video standard and sample rate
    {{{133.9995,  88.9985, 131.0088, 114.0001,  89.0041, 119.0026, 173.9962, 152.0096},
      {169.9876, 113.9982, 165.0071, 142.9975, 114.0023, 152.0,    219.9952, 190.9935}},
     {{140.0014,  94.0022, 136.9993, 119.0013,  93.9983, 124.9966, 183.0011, 159.0056},
      {131.9997,  89.0025, 131.0011, 115.003,   87.997,  118.9937, 175.0057, 152.9887}}},
    {{{133.9955,  88.9979, 131.0017, 114.0023,  89.0035, 119.0021, 173.9907, 151.9985},
      {169.9876, 113.9982, 165.0071, 142.9975, 114.0023, 152.0,    219.9952, 190.9935}},
     {{140.0037,  94.0018, 136.9983, 119.0008,  93.998,  124.9934, 183.0053, 159.0014},
      {188.0041, 126.9966, 185.9939, 162.9989, 126.0018, 168.991,  249.0175, 218.0209}}},
    {{{106.9967,  71.9976, 105.0002,  90.9997,  72.0,     95.9981, 139.9946, 122.001},
      {106.9957,  70.9999, 103.999,   89.9986,  71.001,   95.0003, 138.0028, 119.9994}},
     {{113.0049,  75.0016, 109.9999,  96.0,     75.0009, 100.9996, 147.0022, 128.0},
      {183.0031, 123.0027, 180.9859, 158.9912, 122.0071, 164.0032, 240.9764, 212.0036}}},
};
// clang-format on

class DecoderImage {
public:
    DecoderImage(const SamsungDecoderData& decoder, const AttributeOwner& unit, Status& status)
        : decoder_(decoder), unit_(unit, status), status_(status)
    {
        // The order matters. The standard is used by most later steps, the input selects the
        // calibration rows for the white and black levels, the luma filter determines the contrast
        // scale, and the color path reads back the output register.
        readStandard();
        programInput();
        programActiveVideo();
        programDecoderWhiteReference();
        programDecoderLumaFilters();
        programDecoderPictureControls();
        programChroma();
        programOutput();
        programBlackLevel();
        computeColorPathGains();
    }

    // Registers that no step sets are sent as 0.
    std::array<u32, 64> registers{};
    ColorPathRecord colorPath;

private:
    void readStandard();
    void programInput();
    void programActiveVideo();
    void programDecoderWhiteReference();
    void programDecoderLumaFilters();
    void programDecoderPictureControls();
    double contrastScale() const;
    void programChroma();
    void programOutput();
    void programBlackLevel();
    void computeColorPathGains();

    const SamsungDecoderData& decoder_;
    const ChipSettings unit_;
    Status& status_;

    // Members are initialized in the order of their declaration, so `unit_` must stay above these,
    // and these above the smallest and largest gain.
    const double red_ = unit_.real(IMG_ATTR_COLOR_GAIN_RED), green_ = unit_.real(IMG_ATTR_COLOR_GAIN_GREEN),
                 blue_ = unit_.real(IMG_ATTR_COLOR_GAIN_BLUE);
    const double smallestGain_ = std::min({red_, green_, blue_}), largestGain_ = std::max({red_, green_, blue_});
    const bool hasSetup_ = unit_.isSet(IMG_ATTR_COLOR_NTSC_SETUP_ENABLE);
    const bool hasTrap_ = unit_.isSet(IMG_ATTR_COLOR_CHROMA_TRAP);
    const bool hasFullBandwidth_ = !unit_.isSet(IMG_ATTR_COLOR_LUMA_BANDWIDTH);
    bool is60Hz_ = false;
    Input input_{};
    LumaFilter filter_{};
};

void DecoderImage::readStandard()
{
    const u32 type = unit_.number(IMG_ATTR_CAMERATYPE);
    // Any other type is computed as 50 Hz, even one that the next line rejects.
    is60Hz_ = type == 0 || type == 1 || type == 8;
    if (!is60Hz_ && type != 2 && type != 3 && type != 7) status_.fail(GRABIX_ERROR_CAMERA_TYPE_UNSUPPORTED);
}

void DecoderImage::programInput()
{
    // Bit 3 is the inverse of the board's lowest info bit, and a higher tracking speed index gives
    // a lower code in bits 4 and 5. At 60 Hz, with all attributes and the board info 0, the result
    // is 1 | 2 | 8 | 0x30 = 0x3B.
    registers[1] =
        is60Hz_ | 2 | unit_.bit(IMG_ATTR_SAMSUNG_PIXEL_SAMPLE_RATE, 2) | (~decoder_.boardSpecificInfo & 1) << 3 |
        unit_.choose(IMG_ATTR_SAMSUNG_TRACKING_SPEED, {0x30, 0x20, 0x10, 0}, GRABIX_ERROR_BAD_TRACKING_SPEED) |
        unit_.bit(IMG_ATTR_SAMSUNG_VERT_END_LINE9, 6);
    // A failed choice gives zeros, so the calibration rows remain valid indices.
    input_ = unit_.choose(IMG_ATTR_SAMSUNG_INPUT_SELECT, inputs, GRABIX_ERROR_BAD_CONNECTOR);
    registers[2] = input_.code | 0x30 | unit_.bit(IMG_ATTR_SAMSUNG_VSYNC_EDGE, 6);
    registers[3] = 0x40;
    registers[4] = 1;
}

void DecoderImage::programActiveVideo()
{
    // This can wrap around below 0. The lower 11 bits, which are all that the registers take, are
    // still correct in two's complement.
    const u32 base = 2 * unit_.rect(IMG_ATTR_ACQWINDOW_RECT).left - (is60Hz_ ? 226 : 300);
    const u32 begin = base + unit_.number(IMG_ATTR_SAMSUNG_HAV_BEGIN);
    const u32 end = base + unit_.number(IMG_ATTR_SAMSUNG_HAV_END);
    registers[5] = begin;
    registers[6] = end;
    // The registers hold half of the attribute, so values up to 511 fit in eight bits.
    registers[7] = unit_.number(IMG_ATTR_SAMSUNG_HS1_BEGIN) >> 1;
    registers[8] = unit_.number(IMG_ATTR_SAMSUNG_HS1_END) >> 1;
    registers[9] = unit_.number(IMG_ATTR_SAMSUNG_HS2_BEGIN) >> 1;
    registers[10] = unit_.number(IMG_ATTR_SAMSUNG_HS2_END) >> 1;
    // Bits 8 to 10 of both positions, which registers 5 and 6 can't hold. A begin of 314 (0x13A)
    // sends 0x3A there and 0x20 here; an end of 1514 (0x5EA) sends 0xEA and 0x14.
    registers[12] = (begin >> 3 & 0xE0) | (end >> 6 & 0x1C);
}

// The code is the number of steps by which the white level is below the highest level.
void DecoderImage::programDecoderWhiteReference()
{
    constexpr u8 withNineBits = 0b1001; // either of these two capabilities means nine bits
    const auto& calibration = decoder_.calibration[input_.whiteRow];
    const double step = calibration.millivoltsPerStep != 0 ? calibration.millivoltsPerStep : 2.5;
    const double highest = calibration.highestWhite != 0 ? calibration.highestWhite : 900.0;
    // Without calibration, 0.7 V is (900 - 700) / 2.5 = 80 steps. Levels above the highest count
    // as 0 steps.
    const double steps = (highest - std::min(unit_.real(IMG_ATTR_WHITE_REF_VOLT) * 1000, highest)) / step;
    if (decoder_.capabilities & withNineBits) {
        const i32 code = nearestCode(steps, 0, 511);
        // The lowest bit has a register of its own: code 81 becomes 40 and 1.
        registers[11] = code >> 1;
        registers[57] = code & 1;
    } else {
        registers[11] = nearestCode(steps, 0, 255);
    }
}

void DecoderImage::programDecoderLumaFilters()
{
    const auto filters = unit_.choose(IMG_ATTR_COLOR_LUMA_BANDWIDTH, lumaFilters, GRABIX_ERROR_BAD_LUMA_BANDWIDTH);
    // With the trap but no peaking, the index is 1, so bandwidth 1 gives {0x05, 0x04}. `filter_`
    // keeps the plain table values, because contrastScale() must not see the flags added below.
    filter_ = filters[unit_.bit(IMG_ATTR_COLOR_PEAKING_ENABLE, 1) | hasTrap_];
    registers[15] = filter_.control | hasSetup_ << 4 | unit_.bit(IMG_ATTR_SAMSUNG_LUMA_HIGH_GAIN, 5) |
                    unit_.bit(IMG_ATTR_SAMSUNG_LUMA_GAIN_CNTRL, 6);
    registers[24] = filter_.selection;
}

// The decoder applies the smallest of the three gains to all colors, and the color path adds the rest.
void DecoderImage::programDecoderPictureControls()
{
    double gain = unit_.real(IMG_ATTR_COLOR_CONTRAST) * smallestGain_;
    // The spread is 0 if all three gains are equal. The further they differ, the less the
    // brightness attribute counts.
    const double brightness = unit_.real(IMG_ATTR_COLOR_BRIGHTNESS), spread = largestGain_ / smallestGain_ - 1;
    const double percent = is60Hz_ ? (1 - spread * 0.925 * 0.5) * brightness + (gain - 1) * 26.666666666666668
                                   : (1 - spread * 0.5) * brightness + (gain - 1) * 33.333333333333336;
    const auto signedByte = [](double value, i32 offset) {
        // Limits the value before adding the offset, so that the sum stays within -128 to 127. A
        // brightness of 20 at 60 Hz with a gain of 1 and equal colors gives 51 - 23 = 28.
        return nearestCode(value, -128 - offset, 127 - offset) + offset;
    };
    registers[17] = signedByte(percent / 100 * 255, is60Hz_ ? -23 : -7);

    // Must come after the brightness, which is computed from the uncorrected gain. With a
    // saturation and gain of 1, the saturation code falls from 128 to 125.
    if (hasSetup_) gain /= 1.0278;
    registers[21] = nearestCode(unit_.real(IMG_ATTR_COLOR_SATURATION) * gain * 128, 0, 255);
    registers[16] = signedByte((gain - 1) * contrastScale(), hasFullBandwidth_ ? 28 : 0);
}

double DecoderImage::contrastScale() const
{
    if (hasFullBandwidth_) return 165;
    // Moves bit 3 of the control value to bit 2 and keeps the lowest two bits, so 0x0D gives
    // column 5. Bit 2 is left out because it only tells whether the filter has the trap, which
    // already decides between the tables.
    const u32 column = (filter_.control >> 1 & 4) | (filter_.control & 3);
    if (!hasTrap_) return contrastSteps[filter_.selection >> 7][column];
    const bool rate = unit_.isSet(IMG_ATTR_SAMSUNG_PIXEL_SAMPLE_RATE);
    // The selections with the trap are 0x04 to 0x50, so the shift gives rows 0 to 2. For {0x0D,
    // 0x30} at 60 Hz and a cleared sample rate, the scale is 124.9934.
    return contrastStepsWithTrap[filter_.selection >> 5][is60Hz_][rate][column];
}

void DecoderImage::programChroma()
{
    constexpr u32 lumaCombs[2][3] = {{0x40, 0x40, 0x50}, {0x40, 0x20, 0}}; // at 50 and at 60 Hz
    // The numbers in this method are combined without masks, so each attribute must fit its field:
    // a value of 8 here would already reach bit 6.
    registers[13] = unit_.number(IMG_ATTR_SAMSUNG_IF_CHROMA) << 3 | unit_.bit(IMG_ATTR_SAMSUNG_FSEC_ALWAYS, 6);
    registers[18] = unit_.choose(IMG_ATTR_COLOR_CHROMA_PROCESS, {3, 2, 0}, GRABIX_ERROR_BAD_CHROMA_PROCESSING) |
                    unit_.number(IMG_ATTR_COLOR_RGB_CORING_LEVEL) << 2 | unit_.bit(IMG_ATTR_COLOR_CHROMA_BANDWIDTH, 4) |
                    unit_.bit(IMG_ATTR_SAMSUNG_PALN, 5) | unit_.bit(IMG_ATTR_SAMSUNG_PALM, 6) |
                    unit_.bit(IMG_ATTR_SAMSUNG_ACCFRZ, 7);
    registers[19] = unit_.number(IMG_ATTR_SAMSUNG_SCHCMP) | unit_.number(IMG_ATTR_SAMSUNG_CDLY) << 4;
    registers[20] = unit_.number(IMG_ATTR_SAMSUNG_SECAM_DETECT) | unit_.number(IMG_ATTR_SAMSUNG_FSC_DETECT) << 2 |
                    unit_.bit(IMG_ATTR_SAMSUNG_CHROMA_TRACK, 4);
    // A full turn is 256 steps, so the low eight bits wrap around like the angle: -90 degrees
    // gives -64, sent as 0xC0, the same as 270 degrees.
    registers[22] = nearestCode(unit_.real(IMG_ATTR_COLOR_CHROMA_PHASE) / 360 * 256);
    registers[23] = unit_.choose(IMG_ATTR_COLOR_LUMA_COMB, lumaCombs[is60Hz_], GRABIX_ERROR_BAD_LUMA_COMB) |
                    unit_.bit(IMG_ATTR_SAMSUNG_SET_LUMA_COMB_COEF, 7);
    registers[25] = unit_.choose(IMG_ATTR_COLOR_CHROMA_COMB, {0x50, 0, 0x10}, GRABIX_ERROR_BAD_CHROMA_COMB) |
                    unit_.bit(IMG_ATTR_SAMSUNG_SET_CHROMA_COMB_COEF, 7);
    registers[41] = unit_.bit(IMG_ATTR_SAMSUNG_SAT_CTRL_GAIN, 6);
    registers[42] = 0x22;
    registers[47] = unit_.number(IMG_ATTR_SAMSUNG_CFTC) | unit_.number(IMG_ATTR_SAMSUNG_CGTC) << 2;
}

void DecoderImage::programOutput()
{
    const u32 representation = unit_.number(IMG_ATTR_COLOR_IMAGE_REP);
    if (representation > luminanceImage && !isHSL(representation)) status_.fail(GRABIX_ERROR_BAD_COLOR_FORMAT);
    // The raw output matters only for luminance images. All others, including HSL, take RGB from
    // the decoder, and the color path is told to convert HSL.
    const DecoderOutput grey = unit_.isSet(IMG_ATTR_RAW_ADC) ? rawOutput : luminanceOutput;
    registers[decoderOutputRegister] = representation == luminanceImage ? grey : rgbOutput;
    registers[31] = 2;
    registers[61] = unit_.bit(IMG_ATTR_SAMSUNG_FIRST_SCALE, 7) | unit_.bit(IMG_ATTR_SAMSUNG_DROP_LINES, 6);
    colorPath.convertsToHSL = isHSL(representation);
}

void DecoderImage::programBlackLevel()
{
    const double factor = decoder_.calibration[input_.blackRow].blackFactor;
    // Without a measured factor, registers 43 and 44 stay 0.
    if (factor == 0) return;
    // A factor of 1 without setup means no correction. A factor of 1.5 gives 32, which at 60 Hz
    // becomes 31.1, so code 31. Factors below 1 give negative codes.
    float level = static_cast<float>(hasSetup_ ? factor * 64 * 1.081 - 64 : factor * 64 - 64);
    if (is60Hz_) level = static_cast<float>(level / 1.029);
    registers[43] = registers[44] = nearestCode(level);
}

// The color path leaves the color with the smallest gain unchanged, and raises the two others.
void DecoderImage::computeColorPathGains()
{
    constexpr u8 green = 0, red = 1, blue = 2, inColor = 4;
    // If gains are equal, red is preferred to green, and green to blue.
    const u8 reference = red_ == smallestGain_ ? red : green_ == smallestGain_ ? green : blue;
    // The code is the excess over the smallest gain in steps of 1/512: a ratio of 1.25 gives 128.
    // A byte holds ratios up to almost 1.5.
    const auto code = [&](double gain) { return static_cast<u8>(nearestCode((gain / smallestGain_ - 1) * 512)); };
    colorPath.referenceColor = reference | (registers[decoderOutputRegister] == rgbOutput ? inColor : 0);
    // The two remaining colors, in the order red, green, blue, except that green comes first if
    // red is the reference.
    colorPath.gains = {code(reference == red ? green_ : red_), code(reference == blue ? green_ : blue_)};
}

} // namespace

ColorPathRecord programSamsungDecoder(const SamsungDecoderData& decoder, const AttributeOwner& unit, u32 device,
                                      Status& status)
{
    // After an earlier error, no attribute is read and nothing is sent. Callers must check the
    // status before they use the returned record, because an empty one looks like any other.
    if (status.failed()) return {};
    const DecoderImage image(decoder, unit, status);
    sendRegisters(kernelProgramSamsungDecoder, device, image.registers, status);
    return image.colorPath;
}
