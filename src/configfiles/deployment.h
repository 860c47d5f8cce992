// Makes sure that each board has an interface file, and lists these files. Don't call these functions while you hold a
// board, because they wait for other threads and processes.
#pragma once

#include <string>

#include "runtime/status.h"

// Creates or repairs the interface files of the boards. After a success, it normally does nothing until the kernel
// driver is loaded again. Throws std::bad_alloc if there isn't enough memory. Doesn't report other errors, because they
// show when somebody opens the missing file.
void deployInterfaceFiles();

// Returns the name of an interface file with its extension. Index 0 reads the folder. All other indexes use the list
// that was read then.
std::string getInterfaceName(u32 index, Status& status);
