#include "configfiles/camera_strings.h"

#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <fstream>

#include "configfiles/camera_file.h"
#include "device/buffers/driver_buffers.h"
#include "device/unit/acq_unit.h"
#include "device/unit/reopen.h"
#include "platform/file.h"

namespace {

// The file that carries the text for one call. It lies in a folder of its own, where nobody else can plant or find
// anything, and both go with this object.
class TempCameraFile {
public:
    explicit TempCameraFile(u32 id)
    {
        std::error_code error;
        std::string folder = std::filesystem::temp_directory_path(error) / "grabix-XXXXXX";
        if (error || !mkdtemp(folder.data())) return;
        folder_ = std::move(folder);
        path_ = folder_ + "/~" + std::to_string(id) + ".qcf";
    }
    ~TempCameraFile()
    {
        std::remove(path_.c_str());
        std::remove(folder_.c_str());
    }
    TempCameraFile(const TempCameraFile&) = delete;

    const std::string& path() const { return path_; } // empty, which no file has, when the folder couldn't be made

    // Plainly, for nothing of it has to outlast a crash.
    FileResult write(std::string_view text) const
    {
        std::ofstream file(path_);
        if (!file) return FileResult::cannotOpen;
        return file << text << std::flush ? FileResult::done : FileResult::cannotWrite;
    }

private:
    std::string folder_, path_;
};

} // namespace

void loadCameraConfigFromString(GrabixAcqUnit& unit, std::string_view text, Status& status)
{
    // The way back to Stopped leads through an acquisition, into buffers that the application may have freed.
    if (unit.executionState() == ExecutionState::Stopped)
        unit.changeExecutionState(ExecutionState::CameraInitialized, status);

    withUnitReopened(unit, status, [&] {
        const TempCameraFile file(unit.getInterfaceId());
        const FileResult result = file.write(text);
        if (result == FileResult::cannotOpen) status.fail(GRABIX_ERROR_FILE_OPEN_FOR_WRITING);
        if (result == FileResult::cannotWrite) status.fail(GRABIX_ERROR_CAMERA_FILE_CORRUPT);
        loadCameraConfig(unit, file.path(), status);
    });
}

std::string storeCameraConfigToString(GrabixAcqUnit& unit, Status& status)
{
    const TempCameraFile file(unit.getInterfaceId());

    // An old-style text has the keys of other models too, which only the channel's file knows.
    if (hasOldStyleFiles(unit)) {
        const std::optional<std::string> present = readFile(pathOfCameraFile(cameraFileOfChannel(unit, status)));
        if (!present || file.write(*present) != FileResult::done) status.fail(GRABIX_ERROR_CAMERA_FILE_CORRUPT);
    }
    storeCameraConfig(unit, file.path(), status);
    if (status.failed()) return {};
    const std::optional<std::string> text = readFile(file.path());
    if (!text) status.fail(GRABIX_ERROR_FILE_OPEN_FOR_READING);
    return text.value_or("");
}

char* storeCameraConfigToBuffer(GrabixAcqUnit& unit, Status& status)
{
    const std::string text = storeCameraConfigToString(unit, status);
    if (status.failed()) return nullptr;
    Status allocating;
    const u64 buffer = allocateBuffer(static_cast<u32>(text.size() + 1), {}, allocating);
    if (buffer != 0) return std::strcpy(reinterpret_cast<char*>(buffer), text.c_str());
    status.fail(GRABIX_ERROR_CAMERA_FILE_CORRUPT);
    return nullptr;
}
