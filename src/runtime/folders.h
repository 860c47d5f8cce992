// The folders and files that the driver's parameters name. They are the same for all programs, with or without boards.
#pragma once

#include <string>

#include "runtime/status.h"

inline constexpr u32 parameterLength = 260; // the most characters of a parameter, the terminator included

// Empty, with GRABIX_ERROR_INSTALLATION_CORRUPT, when there is none. A lack of memory is thrown: it must not pass for
// that.
std::string cameraFilesFolder(Status& status); // of interface files and light-head files too
std::string diagnosticsFolder(Status& status);

// The interface file that a board goes by. Empty, with GRABIX_ERROR_INSTALLATION_CORRUPT, when there is none.
std::string getActiveInterfaceFile(u32 serialNumber, Status& status);
void setActiveInterfaceFile(u32 serialNumber, const std::string& name, Status& status);
void forgetActiveInterfaceFiles(Status& status);
