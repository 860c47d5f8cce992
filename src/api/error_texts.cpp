// Exported functions that return the text for a status code, or for an error of the serial port.
#include "api/export_frame.h"
#include "grabix/grabix.h"
#include "grabix/tools.h"
#include "runtime/error_text.h"

namespace {

constexpr u32 textLength = 255; // the size of the caller's buffer in characters, including the terminating 0
constexpr u32 systemCodePage = 0;
constexpr u32 highestCodePage = 65535; // larger numbers are ids of interfaces and sessions

i32 showError(u32 code, char* text, u32 codePage)
{
    Status status;
    getErrorTextA(static_cast<i32>(code), text, textLength, codePage, status);
    return convertStatus(status.code());
}

} // namespace

EXPORT int32_t imgShowError(uint32_t status, char* text)
{
    return catchExceptions([&] { return showError(status, text, systemCodePage); });
}

EXPORT int32_t imgShowErrorEx(uint32_t codePageOrId, uint32_t status, char* text)
{
    return guarded([&]() -> i32 {
        if (codePageOrId <= highestCodePage) return showError(status, text, codePageOrId);
        if (!GrabixBoard::find(codePageOrId)) return GRABIX_ERROR_INVALID_INTERFACE;
        return showError(status, text, systemCodePage);
    });
}

EXPORT int32_t grabixuGetErrorTextW(uint32_t code, wchar_t* text)
{
    return catchExceptions([&] {
        Status status;
        getErrorTextW(static_cast<i32>(code), text, textLength, status);
        return convertStatus(status.code());
    });
}

EXPORT int32_t grabixuShowSerialError(uint32_t id, char* text, uint32_t* size)
{
    if (!size) return GRABIX_ERROR_NULL_POINTER;
    const auto show = [&](GrabixAcqUnit& unit, Status&) {
        if (text && *size == 0) return;
        const std::string& error = unit.serialErrorText();
        const std::size_t length = text ? error.copy(text, *size - 1) : error.size();
        if (text) text[length] = '\0';
        *size = static_cast<u32>(length + 1);
    };
    return withUnit(id, show, GRABIX_ERROR_DEVICE_UNSUPPORTED);
}
