// Calls the functions of the Tessel run time. The library looks for the run time in the process, but never loads it.
// The functions are looked up at every call, because each thread may use another run time.
//
// If a function is missing, the call fails with GRABIX_ERROR_INSTALLATION_CORRUPT. The first time, a message is written
// to stderr. Functions with a status do nothing if it already holds an error.
#pragma once

#include <cstddef>

#include "grabix/graphical.h"
#include "runtime/status.h"

void* findTslRuntimeModule(); // nullptr if there is none

// Sets the run time of the calling thread, and returns the previous one. Does nothing if the host hasn't called
// SetTslRTTLSIndex().
void* swapTslRuntimeContext(void* module);

void runtimeRegisterCleanup(TslCleanup procedure, u64 id, i32 mode, Status& status);
void runtimeCheckOccurrences(Status& status); // fails if the run time can't fire occurrences
void runtimeFireOccurrence(u64 occurrence);
void** runtimeNewDataHandle(std::size_t size, Status& status);
void runtimeDisposeDataHandle(void** handle, Status& status); // does nothing for nullptr
TslString** runtimeGetTargetClassName(u64 context, Status& status);
