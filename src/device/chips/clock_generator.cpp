#include "device/chips/clock_generator.h"

#include <cmath>
#include <optional>

#include "device/chips/register_image.h"

namespace {

constexpr double referenceClock = 2e7, highestClock = 5e7;

// The output of the chip is referenceClock * feedback / (reference * output).
//
// Compatibility: both findDividers() functions below return the first dividers that are accurate enough, and not the
// most accurate ones.
struct Dividers {
    u32 feedback, reference, output;
};

namespace fs6377 {

constexpr double lowestClock = 2e6; // for lower frequencies, a divider on the board halves the clock up to seven times
constexpr u32 mostHalvings = 7, undivided = 0x70;
constexpr std::array<u32, 16> outputDividers = {1, 2, 3, 4, 5, 6, 8, 9, 10, 12, 15, 16, 18, 20, 25, 50};

// The chip forms the feedback divider as a sum of eights and nines, so some small numbers are impossible.
constexpr bool isFeedbackDivider(u32 divider)
{
    return divider >= 8 && divider <= 2047 && divider % 8 <= divider / 8;
}

// The result's `output` is an index into outputDividers.
std::optional<Dividers> findDividers(double hertz)
{
    if (hertz == 0) return Dividers{};
    if (!(hertz >= lowestClock && hertz <= highestClock)) return {};
    const double ratio = hertz / referenceClock;
    for (u32 reference = 1; reference <= 256; ++reference)
        for (u32 output = 0; output < outputDividers.size(); ++output) {
            const u32 both = reference * outputDividers[output], last = toU32(ratio * 1.0003 * both + 1.0);
            for (u32 feedback = toU32(both * ratio * 0.9997); feedback <= last; ++feedback) {
                const double made = feedback * referenceClock / both;
                if (feedback <= 15 * reference && std::abs(hertz - made) <= made * 0.0003 &&
                    isFeedbackDivider(feedback))
                    return Dividers{feedback, reference, output};
            }
        }
    return {};
}

} // namespace fs6377

namespace cgs410 {

constexpr double lowestClock = 500000, lowestFastClock = 5e6;

std::optional<Dividers> findDividers(double hertz)
{
    if (hertz == 0) return Dividers{65, 20, 1};
    if (!(hertz >= lowestClock && hertz <= highestClock)) return {};
    const double ratio = hertz / referenceClock;
    for (const u32 output : {16, 14, 12, 10, 8, 6, 4, 2, 1})
        for (u32 reference = hertz >= lowestFastClock ? 40 : 10; reference <= 400; ++reference) {
            const u32 both = reference * output, last = toU32(ratio * 1.005 * both);
            for (u32 feedback = toU32(ratio * 0.995 * both); feedback <= last; ++feedback)
                if (feedback <= 6.75 * reference && feedback >= 0.2 * reference &&
                    std::abs(feedback * referenceClock / both - hertz) <= hertz * 0.005)
                    return Dividers{feedback, reference, output};
        }
    return {};
}

} // namespace cgs410

} // namespace

void FS6377Data::program(u32 device, double hertz, Status& status) const
{
    using namespace fs6377;
    if (status.failed()) return;
    const bool off = hertz == 0;
    u32 halvings = 0;
    for (; !off && hertz < lowestClock && halvings < mostHalvings; ++halvings) hertz *= 2;
    const auto dividers = findDividers(hertz);
    if (!dividers) return status.fail(GRABIX_ERROR_BAD_CLOCK_FREQUENCY);

    std::array<u32, 16> registers{};
    registers[0] = dividers->reference;
    registers[1] = dividers->feedback;
    registers[2] = dividers->feedback >> 8 | 0x48 | (off ? 0x20 : 0);
    registers[5] = registers[8] = 0x20;
    registers[12] = dividers->output;
    registers[15] = 0x0E;
    kernelSetClockPostDivider(device, halvings == 0 ? undivided : (halvings - 1) << 4, status);
    sendRegisters(kernelWriteClockGeneratorRegisters, device, registers, status);
}

void CGS410Data::program(u32 device, double hertz, Status& status) const
{
    using namespace cgs410;
    if (status.failed()) return;
    const auto dividers = findDividers(hertz);
    if (!dividers) return status.fail(GRABIX_ERROR_BAD_CLOCK_FREQUENCY);

    // The chip has a single shift register. `bits` has an element for each bit of this register, because the driver
    // expects each bit in a byte of its own.
    const u64 word = 1 << 2 | (hertz < lowestFastClock) << 3 | 1 << 4 | (hertz == 0) << 5 | 1 << 6 | 1 << 13 |
                     u64{dividers->output - 1} << 15 | u64{dividers->reference} << 23 | u64{dividers->feedback} << 33;
    std::array<u32, 47> bits;
    for (u32 i = 0; i < bits.size(); ++i) bits[i] = word >> i & 1;
    sendRegisters(kernelWriteClockGeneratorRegisters, device, bits, status);
}
