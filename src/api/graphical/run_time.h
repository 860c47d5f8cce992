// The run time of the graphical environment, which is found in the process and never loaded. Its functions are looked
// up at every call, for each thread may have another run time. One that is missing is told once on stderr and is
// GRABIX_ERROR_INSTALLATION_CORRUPT. Whatever takes a status does nothing after an error.
#pragma once

#include <cstddef>

#include "grabix/graphical.h"
#include "runtime/status.h"

void* findTslRuntimeModule();
void* swapTslRuntimeContext(void* module); // of this thread, if there is a slot for it; gives the one before

void runtimeRegisterCleanup(TslCleanup procedure, u64 id, i32 mode, Status& status);
void runtimeCheckOccurrences(Status& status);
void runtimeFireOccurrence(u64 occurrence);
void** runtimeNewDataHandle(std::size_t size, Status& status);
void runtimeDisposeDataHandle(void** handle, Status& status); // nothing for none
TslString** runtimeGetTargetClassName(u64 context, Status& status);
