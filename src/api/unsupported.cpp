// Compatibility: the exported functions in this file always fail. They exist only because older programs can't be
// loaded without them.
#include "api/device_frame.h"
#include "grabix/grabix.h"
#include "grabix/tools.h"

namespace {

void refuse(GrabixAcqUnit&, Status& status)
{
    status.fail(GRABIX_ERROR_CANNOT_PERFORM);
}

} // namespace

// ---- Functions for 32-bit addresses -------------------------------------------------------------------------------

EXPORT int32_t imgSetAttribute(uint32_t, ...)
{
    return GRABIX_ERROR_NOT_FOR_64_BIT;
}

EXPORT int32_t imgSessionExamineBuffer(uint32_t, ...)
{
    return GRABIX_ERROR_NOT_FOR_64_BIT;
}

EXPORT int32_t imgPlot(void*, ...)
{
    return GRABIX_ERROR_NOT_FOR_64_BIT;
}

EXPORT int32_t imgPlotDC(void*, ...)
{
    return GRABIX_ERROR_NOT_FOR_64_BIT;
}

EXPORT int32_t grabixuCameraAttributeStringCopyValue(uint32_t, ...)
{
    return GRABIX_ERROR_NOT_FOR_64_BIT;
}

// ---- Functions without an implementation --------------------------------------------------------------------------

EXPORT int32_t imgGetBoardData(uint32_t serialNumber)
{
    return withDevice(serialNumber, GRABIX_ERROR_INVALID_INTERFACE,
                      [](u32, Status& status) { status.fail(GRABIX_ERROR_CANNOT_PERFORM); });
}

// Both fail, because the pattern generator starts and stops with the acquisition.
EXPORT int32_t imgSessionPGStart(uint32_t session)
{
    return withUnit(session, refuse);
}

EXPORT int32_t imgSessionPGStop(uint32_t session)
{
    return withUnit(session, refuse);
}

EXPORT int32_t grabixuDumpOzu(uint32_t)
{
    return GRABIX_ERROR_INVALID_INTERFACE;
}
