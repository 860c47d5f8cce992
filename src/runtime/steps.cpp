#include "runtime/steps.h"

void runSteps(Status& status, std::initializer_list<UndoableStep> steps)
{
    if (status.failed()) return;
    for (const UndoableStep* step = steps.begin(); step != steps.end(); ++step) {
        if (step->run) runRegardless(status, step->run);
        if (status.ok()) continue;
        while (step != steps.begin()) {
            Status ignored;
            if ((--step)->undo) runRegardless(ignored, step->undo);
        }
        return;
    }
}
