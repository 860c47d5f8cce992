#include "simulator/installer.h"

#include <cstdio>
#include <filesystem>
#include <mutex>
#include <set>

#include "platform/file.h"
#include "platform/parameter_store.h"
#include "protocol/parameters.h"

namespace simulator {

namespace {

struct Folders {
    static Folders& get()
    {
        static Folders& folders = *new Folders;
        return folders;
    }

    std::mutex lock;
    std::set<std::string> filled, complainedOf;
};

// No other folder takes its place: what users edit in a temporary one would vanish.
void makeDefaultFolder(const std::string& folder)
{
    std::error_code error;
    std::filesystem::create_directories(folder, error);
    if (!error || !Folders::get().complainedOf.insert(folder).second) return;
    std::fprintf(stderr, "grabix: can't create %s (%s), so no interface has a name. XDG_CONFIG_HOME chooses another.\n",
                 folder.c_str(), error.message().c_str());
}

// Without the folder's lock, which the library may hold while it asks. Of two processes one creates the file.
void addMissingFiles(const std::string& folder)
{
    for (const auto& [name, text] : defaultCameraFiles()) {
        const std::string path = findInFolder(folder, name);
        std::error_code ignored;
        if (!exists(std::filesystem::symlink_status(path, ignored))) createFile(path, text);
    }
}

} // namespace

std::optional<std::string> provideCameraFolder()
{
    const std::optional<std::string> named = readParameter("", parameterNames[cameraFilesParameter]);
    const std::optional<std::string> folder = named ? named : defaultCameraFolder();
    Folders& folders = Folders::get();
    const std::lock_guard lock(folders.lock);
    if (!folder || folders.filled.contains(*folder)) return folder;

    if (!named) makeDefaultFolder(*folder);
    if (std::error_code ignored; std::filesystem::is_directory(*folder, ignored)) {
        addMissingFiles(*folder);
        folders.filled.insert(*folder);
    }
    return folder;
}

void forgetCameraFolders()
{
    const std::lock_guard lock(Folders::get().lock);
    Folders::get().filled.clear();
}

} // namespace simulator
