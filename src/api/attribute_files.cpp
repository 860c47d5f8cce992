// Saves all attributes of a board and of one of its units in a text file, loads them again, and lists their ids.
#include "attributes/attribute_file.h"

#include "api/export_frame.h"
#include "attributes/attribute_ids.h"
#include "grabix/tools.h"
#include "platform/file.h"

// The board is released before the file is written, because its other port may be acquiring.
EXPORT int32_t grabixuWriteAttributes(uint32_t id, const char* path)
{
    if (!path) return GRABIX_ERROR_NULL_POINTER;
    const StoreCall store;
    std::string text;
    const i32 result = withUnit(id, [&](GrabixAcqUnit& unit, Status& status) {
        if (unit.isAcquiring()) return status.fail(GRABIX_ERROR_ACQUISITION_IN_PROGRESS);
        text = attributeFileText(unit.board(), unit);
    });
    if (result < 0) return result;
    return catchExceptions([&] {
        Status status;
        writeAttributeFile(path, text, status);
        return status.code();
    });
}

EXPORT int32_t grabixuReadAttributes(uint32_t id, const char* path)
{
    if (!path) return GRABIX_ERROR_NULL_POINTER;
    return guarded([&] {
        const std::string text = readFile(path).value_or(""); // an empty text is rejected
        return withUnit(id, [&](GrabixAcqUnit& unit, Status& status) {
            if (unit.executionState() != ExecutionState::Open) return status.fail(GRABIX_ERROR_ALREADY_INITIALIZED);
            applyAttributeFileText(text, unit.board(), unit, status);
        });
    });
}

static_assert(sizeof(GrabixAttributeKey) == sizeof(AttributeKey));

EXPORT int32_t grabixuGetAttributeKeys(uint32_t id, GrabixAttributeKey* keys, uint32_t* count)
{
    if (!count) return GRABIX_ERROR_NULL_POINTER;
    return withUnit(id, [&](GrabixAcqUnit& unit, Status&) {
        *count = getKeys(unit.board(), unit, reinterpret_cast<AttributeKey*>(keys), *count);
    });
}
