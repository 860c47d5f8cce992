// Does what an installer would do: creates the folder for camera files, and the files that the boards use by default.
#pragma once

#include <optional>
#include <string>
#include <vector>

namespace simulator {

// Returns the folder that the parameters name, or else the default folder, which is created if it is missing. Returns
// nothing if HOME isn't set or the parameters can't be read. The first time that the process finds the folder, the
// function adds the default camera files that are missing. It never changes an existing file.
std::optional<std::string> provideCameraFolder();
void forgetCameraFolders(); // makes provideCameraFolder() check the files again

struct DefaultFile {
    std::string name, text;
};
std::vector<DefaultFile> defaultCameraFiles();

} // namespace simulator
