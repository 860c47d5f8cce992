// A unit without hardware, whose attributes are chosen by the test. It reaches any state in a single step.
#pragma once

#include <utility>

#include "attributes/managers.h"
#include "attributes/registry.h"

class FakeUnit final : public ExecutingOwner {
public:
    FakeUnit(std::initializer_list<AttributeRegistryRecord> attributes)
    {
        Status status;
        buildAttributes({attributes.begin(), attributes.size()}, 0, status);
    }

    ExecutionState executionState() const override { return state; }
    // Returns the state before the change. From Open, a change to another state returns Open, and
    // the new state is what executionState() reports next.
    ExecutionState changeExecutionState(ExecutionState target, Status&) override
    {
        return std::exchange(state, target);
    }

    // Like configure(), it uses a new Status for each call, so an earlier error can't influence
    // the returned code.
    i32 write(u32 id, u32 value)
    {
        Status status;
        setAttributeU32(id, value, status);
        return status.code();
    }
    i32 configure()
    {
        Status status;
        prepareAllForAcquisition(status);
        return status.code();
    }

    // Public, so a test can also set it directly, without a call of changeExecutionState().
    ExecutionState state = ExecutionState::Open;
};

// Makes a record without a name whose one manager applies to all models, so the test needs to
// choose only the id, the manager and the states that permit access.
template <class Manager>
AttributeRegistryRecord attributeWith(u32 id, Manager manager, u32 readStates = always, u32 writeStates = always)
{
    return attribute({id, ""}, "", 1, readStates, writeStates, {on(allModels, std::move(manager))});
}
