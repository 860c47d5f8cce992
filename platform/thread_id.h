// Threads by a number of their own, never 0 and never used again, unlike the system's.
#pragma once

#include "platform/types.h"

u32 currentThreadId();
