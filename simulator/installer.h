// What an installer would have done: a folder for camera files, with those in it that the boards name by default.
#pragma once

#include <optional>
#include <string>
#include <vector>

namespace simulator {

// The folder that the parameters name, else a default one, which is made. The first time that the process finds it
// there, the default files are added that it lacks; a file that is there is never touched.
std::optional<std::string> provideCameraFolder();
void forgetCameraFolders();

struct DefaultFile {
    std::string name, text;
};
std::vector<DefaultFile> defaultCameraFiles();

} // namespace simulator
