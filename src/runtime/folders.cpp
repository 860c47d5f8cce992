#include "runtime/folders.h"

#include "platform/text.h"
#include "protocol/parameters.h"
#include "runtime/kernel_channel.h"

namespace {

std::string readFolder(i32 parameter, Status& status)
{
    wchar_t path[parameterLength] = {};
    kernelGetParameterPath(parameter, path, parameterLength, status);
    return status.ok() ? toUtf8(path) : std::string();
}

} // namespace

std::string cameraFilesFolder(Status& status)
{
    return readFolder(cameraFilesParameter, status);
}

std::string diagnosticsFolder(Status& status)
{
    return readFolder(diagnosticsParameter, status);
}
