#include "device/chips/analog_front_end.h"

#include <bit>
#include <cmath>
#include <numbers>

#include "device/chips/calibration_memory.h"
#include "device/chips/register_image.h"
#include "grabix/attributes.h"

namespace {

// Offsets in the calibration memory, in bytes.
//
// Compatibility: the library checks the unused factor, but never uses it.
constexpr u32 unusedFactorOffset = 336, offsetBaseOffset = 340;

bool isFactor(float factor)
{
    return factor >= 0.5f && factor <= 1.5f;
}

bool isCalibrationValid(u32 device, Status& status)
{
    AnalogCalibration stored;
    readCalibration(device, stored.gainFactors, status);
    return std::ranges::all_of(stored.gainFactors, isFactor) &&
           isFactor(std::bit_cast<float>(kernelRead32(device, calibrationWindow, unusedFactorOffset, status))) &&
           kernelRead32(device, calibrationWindow, offsetBaseOffset, status) < 1024;
}

double getCalibratedGain(const AttributeOwner& unit, const AnalogCalibration& calibration)
{
    const u32 channel = unit.attributeOrZero<u32>(IMG_ATTR_CHANNEL), gain = unit.attributeOrZero<u32>(IMG_ATTR_GAIN);
    if (channel >= calibration.channels || gain >= calibration.gains) return 1;
    return calibration.gainFactors[channel * calibration.gains + gain];
}

using FilterCoefficients = std::array<double, 4>; // of a symmetric filter, from the outermost to the center
using Equation = std::array<double, 5>;           // the right side, then the coefficients of the four unknowns

// Solves four linear equations. The last unknown is eliminated first, and rows are multiplied crosswise instead of
// divided.
//
// Compatibility: don't change the order of the operations, because it affects the rounding, and so the codes for the
// chip.
FilterCoefficients solveLinear4(std::array<Equation, 4> m)
{
    for (u32 row = 0, column = 4; row < 3; ++row, --column) {
        const auto pivot = std::find_if(m.begin() + row, m.end(), [&](const Equation& e) { return e[column] != 0; });
        if (pivot != m.end()) std::swap(m[row], *pivot);
        for (u32 below = row + 1; below < m.size(); ++below) {
            const double factor = m[below][column];
            for (u32 i = 0; i < m[below].size(); ++i) m[below][i] = factor * m[row][i] - m[row][column] * m[below][i];
        }
    }
    FilterCoefficients u;
    u[0] = m[3][0] / m[3][1];
    u[1] = (m[2][0] - u[0] * m[2][1]) / m[2][2];
    u[2] = (m[1][0] - (m[1][1] * u[0] + u[1] * m[1][2])) / m[1][3];
    u[3] = (m[0][0] - (m[0][2] * u[1] + m[0][1] * u[0] + m[0][3] * u[2])) / m[0][4];
    return u;
}

FilterCoefficients designChromaNotch(double gain, double sampleRate, double carrier)
{
    constexpr double threeDecibels = 1.41253754462275;
    const double x = carrier * (2 * std::numbers::pi / sampleRate);
    return solveLinear4({{
        {gain, 2, 2, 2, 1},                                                // a constant signal is multiplied by `gain`
        {0, 2 * std::cos(3 * x), 2 * std::cos(2 * x), 2 * std::cos(x), 1}, // the color carrier is removed
        {gain * threeDecibels, -2, 2, -2, 1},                              // the highest frequency is raised by 3 dB
        {0, 6 * std::sin(3 * x), 4 * std::sin(2 * x), 2 * std::sin(x), 0}, // the notch has its minimum at the carrier
    }});
}

} // namespace

void checkCalibration(u32 device, Status& status)
{
    if (status.ok() && !isCalibrationValid(device, status)) status.fail(GRABIX_ERROR_CALIBRATION_CORRUPT);
}

AnalogCalibration readAnalogCalibration(u32 device, Status& status)
{
    AnalogCalibration calibration;
    if (device == INVALID_DEVICE_HANDLE) return calibration;
    readCalibration(device, calibration.gainFactors, status);
    calibration.offsetBase = kernelRead32(device, calibrationWindow, offsetBaseOffset, status);
    return calibration;
}

// If the white level is above the range of the selected gain, the offset moves the whole range up.
u16 computeOffsetCode(const AttributeOwner& unit, const AnalogCalibration& calibration, Status& status)
{
    struct Gain {
        double volts, factor;
    };
    constexpr Gain gains[] = {{0.2, 6.2292}, {0.35, 3.5631}, {0.7, 1.7851}, {1.4, 0.8926}};
    constexpr double codesPerVolt = 204.8;
    const ChipSettings settings(unit, status);
    const Gain gain = settings.choose(IMG_ATTR_GAIN, gains, GRABIX_ERROR_BAD_VIDEO_GAIN);
    const double above = settings.real(IMG_ATTR_WHITE_REF_VOLT) - gain.volts;
    const double code = calibration.offsetBase - (above > 0 ? above : 0) * gain.factor * codesPerVolt + 0.5;
    return static_cast<u16>(static_cast<i64>(std::max(code, -0x1p32)));
}

ChromaFilter buildChromaFilter(const AttributeOwner& unit, const AnalogCalibration& calibration, Status& status)
{
    struct Standard {
        double linesPerSecond, carrier;
    };
    constexpr Standard standards[] = {{}, {15734.25, 3579545.0}, {15625.0, 4433618.75}}; // no filter, NTSC, PAL
    const ChipSettings settings(unit, status);
    const Standard standard = settings.choose(IMG_ATTR_CHROMA_FILTER, standards, GRABIX_ERROR_BAD_CHROMA_FILTER);
    const double gain = getCalibratedGain(unit, calibration);
    const double sampleRate = settings.number(IMG_ATTR_SAMPLES_PER_LINE) * standard.linesPerSecond;
    const FilterCoefficients coefficients = standard.carrier == 0
                                                ? FilterCoefficients{0, 0, 0, gain}
                                                : designChromaNotch(gain, sampleRate, standard.carrier);

    ChromaFilter filter{};
    for (u32 i = 0; i < filter.size(); ++i) {
        const double code = std::trunc(coefficients[i] * (i == 3 ? 128 : 64) + 0.5);
        if (code >= -0x1p31 && code < 0x1p31)
            filter[i] = static_cast<i32>(code);
        else
            status.fail(GRABIX_ERROR_BAD_CHROMA_FILTER);
    }
    return filter;
}
