#include "device/chips/color_tables.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <numeric>

namespace {

void fillHSLTables(ColorTables& tables)
{
    constexpr double stepsPerRadian = 128 / std::numbers::pi;
    const auto entry = [](double value) { return static_cast<u8>(std::min(value + 0.5, 255.0)); };
    std::iota(tables.blue.begin(), tables.blue.end(), 0);
    for (u32 x = 0; x < tables.green.size(); ++x)
        for (u32 y = 0; y < tables.green[x].size(); ++y) {
            tables.green[x][y] = entry(std::sqrt(3 * y * y + x * x) * 0.5);
            tables.red[x][y] = entry(std::atan2(y * std::numbers::sqrt3, x) * stepsPerRadian);
        }
}

// The board uses green as the column and red as the row in both two-dimensional tables. So all rows of the green table
// are equal, and so are all columns of the red table.
void spreadLookupTables(ColorTables& tables, const u8* lutImage)
{
    constexpr u32 entries = 256;
    std::copy_n(lutImage, entries, tables.blue.begin());
    for (u32 x = 0; x < tables.green.size(); ++x) {
        std::copy_n(lutImage + entries, entries, tables.green[x].begin());
        tables.red[x].fill(lutImage[2 * entries + x % entries]);
    }
}

} // namespace

void buildColorTables(ColorTables& tables, const u8* lutImage)
{
    if (lutImage)
        spreadLookupTables(tables, lutImage);
    else
        fillHSLTables(tables);
}
