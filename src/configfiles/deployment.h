// Sees to it that every board has an interface file, and lists the interfaces by their names. Both wait for the lock of
// that list and for other processes, so the caller holds no board.
#pragma once

#include <string>

#include "runtime/status.h"

// Works until all is deployed, once for each time that the kernel driver is loaded, and writes nothing when all is in
// order. It reports nothing but a lack of memory, which it throws: who uses a file that it couldn't make will hear of
// it.
void deployInterfaceFiles();

// With its extension. Index 0 looks into the folder; the others go by what it found.
std::string getInterfaceName(u32 index, Status& status);
