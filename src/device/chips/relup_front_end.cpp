#include "device/chips/relup_front_end.h"

#include <array>

#include "attributes/value_types.h"

namespace {

struct Range {
    double codesPerVolt, codeAtZero; // of the white level
    double blackStep;                // volts
};
constexpr std::array<Range, 3> ranges = {{
    {47.05882352941177, 3.705882352941174, 0.02},
    {73.33333333333333, -4.466666666666669, 0.015},
    {101.61290322580645, 0, 0.01},
}};

} // namespace

bool isRelupE(const BoardInfo& board)
{
    return board.busType == 0 && board.revision >= 6;
}

ReferenceCodes voltageToCode(const ReferenceLevels& levels)
{
    const u32 index = levels.white < 0.62 ? 2 : levels.white < 0.92 ? 1 : 0;
    const Range& range = ranges[index];
    return {index, toU32(levels.white * range.codesPerVolt + range.codeAtZero + 0.5),
            toU32(levels.black / range.blackStep + 0.5)};
}

ReferenceLevels codeToVoltage(const ReferenceCodes& codes)
{
    if (codes.range >= ranges.size()) return {};
    const Range& range = ranges[codes.range];
    return {(codes.white - range.codeAtZero) / range.codesPerVolt, codes.black * range.blackStep};
}

u32 selectReferenceRange(const ReferenceLevels& levels)
{
    const double span = levels.white - levels.black;
    if (span >= 0.5 && levels.black <= 0.375) return 0;
    if (span >= 0.2 && levels.black <= 0.525) return 1;
    if (span >= 0.05 && levels.black <= 0.6) return 2;
    return unusableRange;
}
