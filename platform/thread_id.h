// Returns a number that identifies the calling thread. It is never 0. Unlike the system's thread ids, it isn't used
// again after the thread has ended.
#pragma once

#include "platform/types.h"

u64 currentThreadId();
