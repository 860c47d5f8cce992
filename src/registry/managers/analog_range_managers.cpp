#include "registry/managers/analog_range_managers.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "grabix/attributes.h"

namespace {

constexpr struct {
    double window, highestWhite; // volts
} gains[] = {{0.2, 0.484}, {0.35, 0.846}, {0.7, 1.4}, {1.4, 1.4}};
constexpr double tolerance = 0.000001;

struct Levels {
    double black, white;

    Levels(AttributeOwner& owner, Status& status)
        : black(owner.getAttributeDouble(IMG_ATTR_BLACK_REF_VOLT, status)),
          white(owner.getAttributeDouble(IMG_ATTR_WHITE_REF_VOLT, status))
    {
    }

    // The first gain whose window holds both levels, or else the last.
    u32 gain(double whiteTolerance = tolerance) const
    {
        for (u32 gain = 0; gain < 3; ++gain)
            if (gains[gain].window + tolerance >= white - black && gains[gain].highestWhite + whiteTolerance >= white)
                return gain;
        return 3;
    }
    double window() const { return gains[gain()].window; }
};

// The window ends at the white level, but begins no lower than 0 volts.
u32 adcCode(const Levels& levels, double level, u32 bits)
{
    const double window = levels.window(), begin = std::max(levels.white - window, 0.0);
    const u32 highest = highestNumber(bits);
    return std::min(toU32((level - begin) / window * highest + 0.5), highest);
}

// A signal that fills a half of the window makes use of one bit less, and so on.
double usedBits(double window, double signal, u32 converterBits, u32 limit)
{
    const double bits = converterBits - std::log(window / signal) / std::numbers::ln2;
    return std::min(std::max(bits, 1.0), double(limit));
}

} // namespace

u32 GainGroup1Analog::getValue(AttributeOwner& owner, bool, Status& status) const
{
    return Levels(owner, status).gain();
}

double GainVoltageGroup1Analog::getValue(AttributeOwner& owner, bool, Status& status) const
{
    return Levels(owner, status).window();
}

u32 ADCBlackGroup1Analog::getValue(AttributeOwner& owner, bool, Status& status) const
{
    const Levels levels(owner, status);
    return adcCode(levels, levels.black, owner.getAttributeU32(IMG_ATTR_FRONT_END_BITS_PER_COMPONENT, status));
}

u32 ADCWhiteGroup1Analog::getValue(AttributeOwner& owner, bool, Status& status) const
{
    const Levels levels(owner, status);
    const u32 bits = owner.getAttributeU32(IMG_ATTR_FRONT_END_BITS_PER_COMPONENT, status);
    return adcCode(levels, std::max(levels.white, levels.black), bits);
}

double DynamicRangeGroup1Analog::getValue(AttributeOwner& owner, bool, Status& status) const
{
    const Levels levels(owner, status);
    const double signal = levels.white - levels.black;
    if (!(signal > 0)) return 0;
    const u32 limit = owner.getAttributeU32(IMG_ATTR_BITS_PER_COMPONENT, status);
    const u32 converterBits = owner.getAttributeU32(IMG_ATTR_FRONT_END_BITS_PER_COMPONENT, status);
    return usedBits(levels.window(), signal, converterBits, limit);
}

double ActualBitDepthGroup1Analog::getValue(AttributeOwner& owner, bool, Status& status) const
{
    const Levels levels(owner, status);
    const u32 limit = owner.getAttributeU32(IMG_ATTR_BITSPERPIXEL, status);
    const double signal = levels.white - levels.black;
    if (!(signal > 0)) return 0;
    // No tolerance for the white level here: the gain may be one step lower than the unit's.
    return usedBits(gains[levels.gain(0)].window, signal, 10, limit);
}
