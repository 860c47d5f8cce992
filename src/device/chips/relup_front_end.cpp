/*
 * Converts a black and a white level between volts and codes in two ways. One uses a fixed table
 * of three linear ranges, and works in both directions. The other picks a range by the span of the
 * levels, and derives an offset code and a gain code from a calibration table, whose polynomial it
 * inverts numerically. The table in the board's memory is replaced by the defaults if it's
 * invalid, then read back and checked again.
 */
#include "device/chips/relup_front_end.h"

#include <cmath>

#include "device/chips/calibration_memory.h"
#include "device/chips/rounding.h"

namespace {

struct Range {
    double codesPerVolt, codeAtZero; // for the white level
    double blackStep;                // volts for each code of the black level
};
constexpr std::array<Range, 3> ranges = {{
    {47.05882352941177, 3.705882352941174, 0.02},
    {73.33333333333333, -4.466666666666669, 0.015},
    {101.61290322580645, 0, 0.01},
}};

bool isValid(const RelupCalibration& table)
{
    // The references may differ by about 10% from the defaults, such as 553 to 675 for 614. All
    // limits are inclusive, or the default offset adjustments of 10 would fail. NaN fails every
    // comparison.
    constexpr RelupCalibration::References lowest[] = {{553, 369}, {497, 424}, {479, 442}};
    constexpr RelupCalibration::References highest[] = {{675, 451}, {607, 518}, {585, 540}};
    constexpr float largestCoefficients[] = {1.4f, 0.1f, 0.0001f, 1e-7f, 1e-10f, 1e-13f};
    bool valid = true;
    const auto expect = [&](auto value, auto from, auto to) { valid = valid && value >= from && value <= to; };
    for (u32 range = 0; range < ranges.size(); ++range) {
        expect(table.references[range].white, lowest[range].white, highest[range].white);
        expect(table.references[range].black, lowest[range].black, highest[range].black);
        expect(table.offsetAdjustments[range], -10.0f, 10.0f);
        expect(table.referenceVolts[range], 2.25f, 2.75f);
    }
    expect(table.offsetCodesPerVolt, 180.0f, 220.0f);
    for (u32 i = 0; i < table.gainPolynomial.size(); ++i)
        expect(table.gainPolynomial[i], -largestCoefficients[i], largestCoefficients[i]);
    return valid;
}

// The result means nothing if reading failed, so callers must look at `status` too.
bool isStoredTableValid(u32 device, Status& status)
{
    RelupCalibration table;
    readCalibration(device, table, status);
    return isValid(table);
}

void writeDefaultCalibration(u32 device, Status& status)
{
    constexpr u32 reservedOffset = 372;
    RelupCalibration defaults;
    const MemoryBlock block = MemoryBlock::wrap(&defaults, sizeof defaults);
    kernelBeginRegisterWrite(device, status);
    if (status.failed()) return;
    kernelWriteBlock32(device, calibrationWindow, calibrationOffset, block.reference(), sizeof defaults / 4, status);
    kernelWrite32(device, calibrationWindow, reservedOffset, 0, status);
    Status locked; // end the write even after an error, or the memory stays writable
    kernelEndRegisterWrite(device, locked);
    status.merge(locked);
}

// Returns the code at which the polynomial has the value `gain`. Uses Newton's method.
double solveForGain(const std::array<float, 6>& polynomial, double gain)
{
    double code = 0;
    // With the default polynomial and a gain of 1, the code goes from 0 to about 103, then 87, and
    // settles near 86.6.
    for (u32 steps = 0; steps < 100; ++steps) {
        double value = polynomial[0] - gain, slope = 0, power = 1;
        for (u32 i = 1; i < polynomial.size(); ++i) {
            // Here `power` is still the code to the power i - 1, as the derivative needs.
            slope += float(i) * polynomial[i] * power;
            power *= code;
            value += polynomial[i] * power;
        }
        const double step = value / slope;
        code -= step;
        if (std::abs(step) <= 0.001) break;
    }
    return code;
}

u32 toCalibratedCode(double value, Status& status)
{
    const double code = std::floor(value + 0.5);
    // Also rejects NaN, which the solver can return if the slope becomes 0. Converting such values
    // to u32 would be undefined.
    if (code >= 0 && code < 0x1p32) return static_cast<u32>(code);
    status.fail(GRABIX_ERROR_BAD_WHITE_REFERENCE);
    return 0;
}

} // namespace

bool isRelupE(const BoardInfo& board)
{
    return board.busType == 0 && board.revision >= 6;
}

ReferenceCodes voltageToCode(const ReferenceLevels& levels)
{
    // A white level of 0.7 V selects range 1 and gives 0.7 * 73.33 - 4.47 = 46.87, so code 47.
    const u32 index = levels.white < 0.62 ? 2 : levels.white < 0.92 ? 1 : 0;
    const Range& range = ranges[index];
    return {index, static_cast<u32>(nearestCode(levels.white * range.codesPerVolt + range.codeAtZero)),
            static_cast<u32>(nearestCode(levels.black / range.blackStep))};
}

ReferenceLevels codeToVoltage(const ReferenceCodes& codes)
{
    if (codes.range >= ranges.size()) return {};
    const Range& range = ranges[codes.range];
    // The casts restore negative codes, which would otherwise count as about 4 billion.
    return {(i32(codes.white) - range.codeAtZero) / range.codesPerVolt, i32(codes.black) * range.blackStep};
}

u32 selectReferenceRange(const ReferenceLevels& levels)
{
    const double span = levels.white - levels.black;
    // The first match wins: 0.7 V and 0.4 V miss range 0 because of the black level, and get range
    // 1. NaN matches none.
    if (span >= 0.5 && levels.black <= 0.375) return 0;
    if (span >= 0.2 && levels.black <= 0.525) return 1;
    if (span >= 0.05 && levels.black <= 0.6) return 2;
    return unusableRange;
}

void repairRelupCalibration(u32 device, Status& status)
{
    // After a failed read, the table's state is unknown, so nothing is overwritten.
    if (status.failed() || isStoredTableValid(device, status) || status.failed()) return;
    writeDefaultCalibration(device, status);
    if (status.ok() && !isStoredTableValid(device, status)) status.fail(GRABIX_ERROR_CALIBRATION_CORRUPT);
}

CalibratedCodes computeReferenceCodes(const RelupCalibration& calibration, const ReferenceLevels& levels,
                                      Status& status)
{
    constexpr double converterSpans[] = {2.0, 0.8, 0.2}, voltsPerCode = 10.0 / 1024;
    const u32 range = selectReferenceRange(levels);
    if (range == unusableRange) {
        status.fail(GRABIX_ERROR_BAD_WHITE_REFERENCE);
        return {};
    }
    const RelupCalibration::References references = calibration.references[range];
    // The selected range guarantees a span of at least 0.05 V, so this never divides by 0. For 1 V
    // and 0 V, the gain is 2, and the default table gives (4.0039 - 2.5) * 200 + 10 = 310.78, so
    // offset code 311.
    const double gain = converterSpans[range] / (levels.white - levels.black);
    const double volts = references.black * voltsPerCode - calibration.referenceVolts[range] - gain * levels.black;
    return {toCalibratedCode(volts * calibration.offsetCodesPerVolt + calibration.offsetAdjustments[range], status),
            toCalibratedCode(solveForGain(calibration.gainPolynomial, gain), status), references};
}
