// Runs work that must not block its caller. A request never waits for a busy worker: one that finds none idle starts
// one more. The workers are detached and never end.
#pragma once

#include <functional>

#include "runtime/status.h"

using ThreadPoolRequest = std::function<void()>;

void postThreadPoolRequest(ThreadPoolRequest request, Status& status);
