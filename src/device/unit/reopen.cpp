#include "device/unit/reopen.h"

#include "device/unit/acq_unit.h"
#include "runtime/scope_exit.h"

void withUnitReopened(GrabixAcqUnit& unit, Status& status, const std::function<void()>& change)
{
    const ExecutionState before = unit.executionState();
    if (before == ExecutionState::Open) return change(); // perhaps inside another change, which keeps the list

    // Also on the way back, where a configure that refuses the change would dispose of it.
    unit.keepBufferList(true);
    const ScopeExit keptNoLonger([&] { unit.keepBufferList(false); });
    unit.changeExecutionState(ExecutionState::Open, status);
    change();
    Status wayBack;
    unit.changeExecutionState(before, wayBack);
    status.merge(wayBack);
}

void withCameraInitializedAgain(GrabixAcqUnit& unit, Status& status, const std::function<void()>& change)
{
    unit.changeExecutionState(ExecutionState::Open, status);
    change();
    Status wayBack;
    unit.changeExecutionState(ExecutionState::CameraInitialized, wayBack);
    status.merge(wayBack);
}
