#include "runtime/steps.h"

#include <new>

namespace {

void attempt(const std::function<void(Status&)>& work, Status& status)
{
    try {
        if (work) work(status);
    } catch (const std::bad_alloc&) {
        status.fail(GRABIX_ERROR_OUT_OF_MEMORY);
    }
}

} // namespace

void runSteps(Status& status, std::initializer_list<UndoableStep> steps)
{
    if (status.failed()) return;
    for (const UndoableStep* step = steps.begin(); step != steps.end(); ++step) {
        attempt(step->run, status);
        if (status.ok()) continue;
        while (step != steps.begin()) {
            Status ignored;
            attempt((--step)->undo, ignored);
        }
        return;
    }
}
