#include "device/secondgen/models_second_gen.h"

#include "device/chips/clock_generator.h"

namespace {

enum ClockGeneratorKind : u32 { noClockGenerator = 0, chipFS6377 = 1, chipCGS410 = 2 };

} // namespace

// Some boards have no clock generator. They accept only 0, which turns the clock off.
void GrabixBoardGroup1Analog::setClockFrequency(double hertz, Status& status)
{
    if (info().clockGenerator != noClockGenerator) return FS6377Data().program(device(), hertz, status);
    if (hertz != 0) status.fail(GRABIX_ERROR_NOT_SUPPORTED);
}

// A board with an unknown kind of clock generator can't be opened.
//
// Compatibility: the error doesn't fit this reason, but applications can see it, so it must stay.
GrabixBoardGroup1Digital::GrabixBoardGroup1Digital(const BoardModel& model, KernelDevice device, const BoardInfo& info,
                                                   Status& status)
    : GrabixBoardGroup1(model, std::move(device), info, status)
{
    if (info.clockGenerator > chipCGS410) status.fail(GRABIX_ERROR_OUT_OF_MEMORY);
}

void GrabixBoardGroup1Digital::setClockFrequency(double hertz, Status& status)
{
    switch (info().clockGenerator) {
    case chipFS6377: return FS6377Data().program(device(), hertz, status);
    case chipCGS410: return CGS410Data().program(device(), hertz, status);
    default: return status.fail(GRABIX_ERROR_NOT_SUPPORTED);
    }
}
