#include "attributes/registry.h"

AttributeRegistryRecord attribute(AttributeName name, const char* displayName, u32 category, u32 readStates,
                                  u32 writeStates, std::initializer_list<Behaviour> behaviours)
{
    AttributeRegistryRecord record{{name.id, name.text, displayName, category, readStates, writeStates}};
    for (const Behaviour& behaviour : behaviours) {
        behaviour.prototype->describe(record.description);
        for (u32 column = 0; column < record.perModel.size(); ++column)
            if (behaviour.models >> column & 1) record.perModel[column] = behaviour.prototype;
    }
    return record;
}

AttributeRegistryRecord carriedByNoModel(AttributeName name, const char* displayName)
{
    return attribute(name, displayName, 0, never, never, {});
}
