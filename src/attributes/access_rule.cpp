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
        return {.running = true, .refusal = later ? GRABIX_ERROR_ACQUISITION_IN_PROGRESS : allowedBy(bit(state))};
    }
    if (state == ExecutionState::Stopped && readStates & bit(ExecutionState::Acquiring)) return {.running = true};
    const bool afterCommit = state >= ExecutionState::Committed;
    return {.refusal = allowedBy(afterCommit ? initialized : bit(state))};
}

WriteAccess decideWrite(ExecutionState state, u32 writeStates)
{
    const bool committedOrArmed = state == ExecutionState::Committed || state == ExecutionState::Armed;
    if (committedOrArmed || isAcquiring(state)) {
        const u32 needed = committedOrArmed ? bit(ExecutionState::Committed) | bit(ExecutionState::Armed) : bit(state);
        if (writeStates & needed) return {.running = true};
        return {.running = true,
                .refusal = writeStates & initialized ? GRABIX_ERROR_ACQUISITION_IN_PROGRESS
                                                     : GRABIX_ERROR_ATTRIBUTE_NOT_SETTABLE};
    }
    if (state == ExecutionState::Stopped && writeStates & initialized) return {.dropFirst = true};
    if (!(writeStates & bit(state))) return {.refusal = GRABIX_ERROR_ATTRIBUTE_NOT_SETTABLE};
    return {.dropAfterwards = state > ExecutionState::CameraInitialized};
}
