// The ids of the objects in a camera description, such as attributes, values and actions. Tools identify the objects by
// these ids. A copy of an object gets a new id, but a moved object keeps its id.
#pragma once

#include "platform/types.h"

namespace camerafile {

// Each kind has a counter of its own. No two actions have the same id, even if they are of different kinds. But a list
// or an expression can have the same id as an action.
enum class ObjectKind { clockAction, interfaceAction, pgAction, serialAction, list, expression };

u32 createObjectId(ObjectKind kind); // never returns 0; any thread may call it

template <ObjectKind kind>
class IdentifiedObject {
public:
    IdentifiedObject() = default;
    IdentifiedObject(const IdentifiedObject&) {}
    IdentifiedObject(IdentifiedObject&&) = default;
    IdentifiedObject& operator=(const IdentifiedObject&) { return *this = IdentifiedObject(); }
    IdentifiedObject& operator=(IdentifiedObject&&) = default;

    u32 getId() const { return id_; }

private:
    u32 id_ = createObjectId(kind);
};

} // namespace camerafile
