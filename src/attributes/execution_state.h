// The states of an acquisition unit, which docs/architecture.md explains. Each state is a single bit, so that a mask
// can stand for several states. Their numbers are in the order in which a unit reaches them.
#pragma once

#include "platform/types.h"

enum class ExecutionState : u32 {
    Closed = 0x1,
    Open = 0x10,
    CameraInitialized = 0x100,
    Configured = 0x1000,
    Committed = 0x8000,
    Armed = 0x20000,
    Acquiring = 0x100000,
    State1000000 = 0x1000000, // Compatibility: no hardware reaches this state, but it counts as acquiring
    Stopped = 0x10000000,
};

constexpr u32 bit(ExecutionState state)
{
    return static_cast<u32>(state);
}

constexpr bool isAcquiring(ExecutionState state)
{
    return state == ExecutionState::Acquiring || state == ExecutionState::State1000000;
}
