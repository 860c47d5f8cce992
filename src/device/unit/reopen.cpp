#include "device/unit/reopen.h"

#include "device/unit/acq_unit.h"

namespace {

class KeptBufferList {
public:
    explicit KeptBufferList(GrabixAcqUnit& unit) : unit_(unit) { unit_.keepBufferList(true); }
    ~KeptBufferList() { unit_.keepBufferList(false); }
    KeptBufferList(const KeptBufferList&) = delete;

private:
    GrabixAcqUnit& unit_;
};

} // namespace

void withUnitReopened(GrabixAcqUnit& unit, Status& status, const std::function<void()>& change)
{
    const ExecutionState before = unit.executionState();
    if (before == ExecutionState::Open) return change(); // perhaps inside another change, which keeps the list

    // Also on the way back, where a configure that refuses the change would dispose of it.
    const KeptBufferList kept(unit);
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
