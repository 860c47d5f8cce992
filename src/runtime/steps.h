// Work in several steps that happens whole or not at all.
#pragma once

#include <functional>
#include <initializer_list>
#include <new>

#include "runtime/status.h"

struct UndoableStep {
    std::function<void(Status&)> run;  // leaves nothing behind when it fails
    std::function<void(Status&)> undo; // none where there is nothing to take back
};

// Stops at the first error, of which lack of memory is one, and undoes the steps before it in reverse. Each undo has a
// fresh status that nobody reads. Nothing runs when the status holds an error already.
void runSteps(Status& status, std::initializer_list<UndoableStep> steps);

// For work that an earlier error must not hold up, such as giving something back. It has a fresh status, which is then
// merged into the caller's; lack of memory is an error like any other.
template <class Work>
void runRegardless(Status& status, const Work& work)
{
    Status own;
    try {
        work(own);
    } catch (const std::bad_alloc&) {
        own.fail(GRABIX_ERROR_OUT_OF_MEMORY);
    }
    status.merge(own);
}
