#include "registry/managers/unit_manager.h"

void withUnitReopened(GrabixAcqUnit& unit, Status& status, const std::function<void()>& change)
{
    const ExecutionState before = unit.executionState();
    unit.keepBufferList(true);
    unit.changeExecutionState(ExecutionState::Open, status);
    unit.keepBufferList(false);
    change();
    Status wayBack;
    unit.changeExecutionState(before, wayBack);
    status.merge(wayBack);
}
