// Functions that never succeed. Older programs still name them, and must find them to be loaded at all.
#include "api/device_frame.h"
#include "grabix/grabix.h"
#include "grabix/tools.h"

namespace {

void refuse(GrabixAcqUnit&, Status& status)
{
    status.fail(GRABIX_ERROR_CANNOT_PERFORM);
}

} // namespace

// ---- Made for addresses of 32 bits --------------------------------------------------------------------------------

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

// ---- Without anything behind them ---------------------------------------------------------------------------------

EXPORT int32_t imgGetBoardData(uint32_t serialNumber)
{
    return withDevice(serialNumber, GRABIX_ERROR_INVALID_INTERFACE,
                      [](u32, Status& status) { status.fail(GRABIX_ERROR_CANNOT_PERFORM); });
}

// A pattern generator starts and stops with the acquisition.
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
