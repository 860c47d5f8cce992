// The driver's parameters. Each has a name and a text, and may belong to a subkey. They are in a text file, which the
// library and the kernel driver share. The environment variable GRABIX_PARAMETERS contains its path. If it isn't set,
// the file is grabix/parameters in the user's configuration folder.
#pragma once

#include <optional>
#include <string>

// For a parameter that belongs to no subkey, pass an empty `subkey`. readParameter() returns nothing if the parameter
// doesn't exist or the file can't be read. `isReadable` is false only in the second case. The other functions return
// false if they can't read or write the file. deleteParameters() deletes all parameters of the subkey.
std::optional<std::string> readParameter(const std::string& subkey, const std::string& name);
std::optional<std::string> readParameter(const std::string& subkey, const std::string& name, bool& isReadable);
bool writeParameter(const std::string& subkey, const std::string& name, const std::string& value);
bool deleteParameters(const std::string& subkey);

// Returns the default folder of the camera files, which is next to the file with the parameters. Its name is "cameras",
// or the path in GRABIX_PARAMETERS with ".cameras" appended. Returns nothing if the user has no home folder.
std::optional<std::string> defaultCameraFolder();
