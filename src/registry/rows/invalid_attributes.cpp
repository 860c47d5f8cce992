// Compatibility: the attributes in this file always fail. There is one for each type.
#include "registry/rows/unit_rows.h"

namespace {

// `T` is the type of the attribute's value. It doesn't occur in the parameters, so the compiler
// can't deduce it and each call must name it.
template <class T>
AttributeRegistryRecord invalid(AttributeName name, const char* displayName)
{
    // Reading and writing are both allowed here, so that the failure comes from InvalidAttribute
    // and not from the access rules.
    return attribute(name, displayName, 8, always, always, {on(allModels, InvalidAttribute<T>())});
}

} // namespace

// A new value type needs its own row and id here.
AttributeRows invalidAttributeRows()
{
    // The type in the angle brackets has to match the type in the id.
    return {
        invalid<u32>(ID(IMG_ATTR_INVALID_U32), "Invalid U32 Attribute"),
        invalid<u64>(ID(IMG_ATTR_INVALID_U64), "Invalid U64 Attribute"),
        invalid<double>(ID(IMG_ATTR_INVALID_DBL), "Invalid Double Attribute"),
        invalid<Rect>(ID(IMG_ATTR_INVALID_RECT), "Invalid Rect Attribute"),
        invalid<std::string>(ID(IMG_ATTR_INVALID_STRING), "Invalid String Attribute"),
        invalid<LinesVector>(ID(IMG_ATTR_INVALID_MAXLINESVECTOR), "Invalid MaxLinesVector Attribute"),
        invalid<WaveformVector>(ID(IMG_ATTR_INVALID_PGWAVEFORMVECTOR), "Invalid PGWaveformVector Attribute"),
        invalid<Bool32>(ID(IMG_ATTR_INVALID_BOOL32), "Invalid Bool32 Attribute"),
    };
}
