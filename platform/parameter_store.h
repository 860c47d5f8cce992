// The driver's parameters: texts under a name, some of them in a subkey. One text file holds them, shared by the
// library and the kernel driver: the one that GRABIX_PARAMETERS names, else grabix/parameters in the user's
// configuration folder.
#pragma once

#include <optional>
#include <string>

// An empty subkey names the parameters themselves. A file that can't be read holds no values and takes none; one that
// can't be written makes the others return false.
std::optional<std::string> readParameter(const std::string& subkey, const std::string& name);
std::optional<std::string> readParameter(const std::string& subkey, const std::string& name, bool& isReadable);
bool writeParameter(const std::string& subkey, const std::string& name, const std::string& value);
bool deleteParameters(const std::string& subkey);

// Beside that file: "cameras" in the user's configuration folder, else its own path with ".cameras". None without a
// home.
std::optional<std::string> defaultCameraFolder();
