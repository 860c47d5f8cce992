// Exported functions for the driver's parameters, which contain the paths of its folders, and the name of the interface
// file that each board uses. All programs share the parameters, and no board needs to be present.
#include <cstring>
#include <cwchar>

#include "api/device_frame.h"
#include "grabix/tools.h"
#include "platform/text.h"
#include "runtime/folders.h"

namespace {

constexpr u32 pathLength = 520; // the size of a caller's buffer for UTF-8, including the terminating 0

// Fails if the path is too long, because a shortened path would name something else.
void copyPath(const std::string& path, char* text, Status& status)
{
    if (path.size() >= pathLength) status.fail(GRABIX_ERROR_INSTALLATION_CORRUPT);
    if (status.ok()) std::strcpy(text, path.c_str());
}

// Needs no check, because a parameter has at most parameterLength characters, like the caller's buffer.
void copyPath(const std::string& path, wchar_t* text, Status&)
{
    std::wcscpy(text, toWide(path).c_str());
}

template <class Character>
i32 getPath(std::string (*folder)(Status&), Character* text)
{
    if (!text) return GRABIX_ERROR_NULL_POINTER;
    text[0] = 0;
    return guarded([&] {
        Status status;
        copyPath(folder(status), text, status);
        return status.code();
    });
}

// Compatibility: returns false for two old types of boards. grabixuGetActiveInterfaceFile() returns an empty name for
// them, although deployment creates interface files for them too.
bool reportsInterfaceFile(u32 serialNumber)
{
    BoardInfo info;
    withDevice(serialNumber, asReported,
               [&](u32 device, Status& status) { kernelGetDeviceInfo(device, &info, status); });
    constexpr u16 vendor = 0x7C55;
    return info.pciVendor != vendor || (info.pciDevice != 0x91A1 && info.pciDevice != 0x91A2);
}

} // namespace

EXPORT int32_t grabixuGetInterfaceFilePathW(wchar_t* path)
{
    return getPath(cameraFilesFolder, path);
}

EXPORT int32_t grabixuGetInterfaceFilePathA(char* path)
{
    return getPath(cameraFilesFolder, path);
}

EXPORT int32_t grabixuGetDiagnosticsPathW(wchar_t* path)
{
    return getPath(diagnosticsFolder, path);
}

EXPORT int32_t grabixuGetDiagnosticsPathA(char* path)
{
    return getPath(diagnosticsFolder, path);
}

EXPORT int32_t grabixuGetActiveInterfaceFile(uint32_t serialNumber, char* name)
{
    if (!name) return GRABIX_ERROR_NULL_POINTER;
    name[0] = 0;
    return guarded([&] {
        Status status;
        if (!reportsInterfaceFile(serialNumber)) return status.code();
        copyPath(getActiveInterfaceFile(serialNumber, status), name, status);
        return status.code();
    });
}

EXPORT int32_t grabixuSetActiveInterfaceFile(uint32_t serialNumber, const char* name)
{
    if (!name) return GRABIX_ERROR_NULL_POINTER;
    return guarded([&] {
        Status status;
        setActiveInterfaceFile(serialNumber, name, status);
        return status.code();
    });
}
