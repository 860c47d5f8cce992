// Does what an installer would do: creates the folder for camera files, and the files that the boards use by default.
#pragma once

#include <optional>
#include <string>
#include <vector>

namespace simulator {

// Returns the folder for camera files. This is the folder that the parameters name, or else the default folder, which
// is created if it is missing. The first time that the process finds the folder, the function adds the default camera
// files that are missing. It never changes an existing file.
//
// Returns nothing if there is no default folder because the user has no home folder. Also returns nothing if the
// parameters can't be read, because they may name another folder. But if the default folder can't be created either,
// returns its path nevertheless.
std::optional<std::string> provideCameraFolder();
void forgetCameraFolders(); // makes provideCameraFolder() check the files again

struct DefaultFile {
    std::string name, text;
};
std::vector<DefaultFile> defaultCameraFiles();

} // namespace simulator
