#include "attributes/registry.h"

AttributeRegistryRecord attribute(AttributeName name, const char* displayName, u32 category, u32 readStates,
                                  u32 writeStates, std::initializer_list<Behavior> behaviors)
{
    AttributeRegistryRecord record{{name.id, name.text, displayName, category, readStates, writeStates}};
    for (const Behavior& behavior : behaviors) {
        behavior.prototype->describe(record.description);
        for (u32 column = 0; column < record.perModel.size(); ++column)
            if (behavior.models >> column & 1) record.perModel[column] = behavior.prototype;
    }
    return record;
}

AttributeRegistryRecord unusedAttribute(AttributeName name, const char* displayName)
{
    return attribute(name, displayName, 0, never, never, {});
}
