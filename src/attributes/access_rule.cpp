#include "attributes/access_rule.h"

#include "grabix/status.h"

namespace {

constexpr u32 initialized = bit(ExecutionState::CameraInitialized);

} // namespace

ReadAccess decideRead(ExecutionState state, u32 readStates)
{
    const auto allowedBy = [readStates](u32 states) {
        return readStates & states ? 0 : GRABIX_ERROR_ATTRIBUTE_NOT_READABLE;
    };
    if (isAcquiring(state)) {
        const bool later = !(readStates & bit(state)) && readStates & initialized;
        return {false, true, later ? GRABIX_ERROR_ACQUISITION_IN_PROGRESS : allowedBy(bit(state))};
    }
    if (state == ExecutionState::Stopped) {
        if (readStates & bit(ExecutionState::Acquiring)) return {false, true, 0};
        return {true, false, allowedBy(initialized)};
    }
    const bool inForce = state == ExecutionState::Committed || state == ExecutionState::Armed;
    return {false, false, allowedBy(inForce ? initialized : bit(state))};
}

WriteAccess decideWrite(ExecutionState state, u32 writeStates)
{
    const bool inForce = state == ExecutionState::Committed || state == ExecutionState::Armed;
    if (inForce || isAcquiring(state)) {
        const u32 needed = inForce ? bit(ExecutionState::Committed) | bit(ExecutionState::Armed) : bit(state);
        if (writeStates & needed) return {true, false, 0};
        return {true, false,
                writeStates & initialized ? GRABIX_ERROR_ACQUISITION_IN_PROGRESS : GRABIX_ERROR_ATTRIBUTE_NOT_SETTABLE};
    }
    if (!(writeStates & bit(state))) return {false, false, GRABIX_ERROR_ATTRIBUTE_NOT_SETTABLE};
    return {false, state > ExecutionState::CameraInitialized, 0};
}
