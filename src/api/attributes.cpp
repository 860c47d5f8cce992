// Attributes by id. The board's come before the unit's.
#include "attributes/attribute.h"

#include <cstdarg>

#include "api/export_frame.h"
#include "grabix/grabix.h"

namespace {

// Runs the work on the attribute that the board or the unit has.
template <class Work>
i32 withAttribute(u32 id, u32 attributeId, Work work) noexcept
{
    return withUnit(id, [&](GrabixAcqUnit& unit, Status& status) {
        Attribute* attribute = unit.board().getAttribute(attributeId);
        if (!attribute) attribute = unit.getAttribute(attributeId);
        if (attribute)
            work(*attribute, status);
        else
            status.fail(GRABIX_ERROR_INVALID_ATTRIBUTE);
    });
}

} // namespace

EXPORT int32_t imgGetAttribute(uint32_t id, uint32_t attributeId, void* value)
{
    if (!value) return GRABIX_ERROR_NULL_POINTER;
    return withAttribute(id, attributeId,
                         [&](Attribute& attribute, Status& status) { attribute.getValueToBuffer(value, status); });
}

EXPORT int32_t imgSetAttributeFromVoidPtr(uint32_t id, uint32_t attributeId, const void* value)
{
    return withAttribute(id, attributeId,
                         [&](Attribute& attribute, Status& status) { attribute.setValueFromBuffer(value, status); });
}

EXPORT int32_t imgSetAttribute2(uint32_t id, uint32_t attributeId, ...)
{
    va_list arguments;
    va_start(arguments, attributeId);
    const i32 result = withAttribute(id, attributeId, [&](Attribute& attribute, Status& status) {
        const auto set = [&](const auto& value) { attribute.setValueFromBuffer(&value, status); };
        switch (attribute.getType()) {
        case AttributeValueType::U32:
        case AttributeValueType::Bool: return set(va_arg(arguments, u32));
        case AttributeValueType::U64: return set(va_arg(arguments, u64));
        case AttributeValueType::Double: return set(va_arg(arguments, double));
        default: attribute.setValueFromBuffer(va_arg(arguments, const void*), status);
        }
    });
    va_end(arguments);
    return result;
}
