// Helpers for the exported functions that read and edit a unit's camera description, which consists of camera
// attributes and actions.
#pragma once

#include <algorithm>

#include "api/export_frame.h"
#include "camerafile/description/unit_camera.h"

namespace camerafile {

// What a function requires, and what it accepts.
enum Options : u32 {
    anyState = 0,
    needsOpen = 1,   // the unit must be in the state Open
    acceptsZero = 2, // the object id 0 stands for the list of default actions
};

template <class Work>
i32 withCamera(u32 id, u32 options, Work work)
{
    return withUnit(id, [&](GrabixAcqUnit& unit, Status& status) {
        if (options & needsOpen && unit.executionState() != ExecutionState::Open)
            return status.fail(GRABIX_ERROR_ALREADY_INITIALIZED);
        work(cameraOf(unit), status);
    });
}

// Returns the object that has this id. Fails with GRABIX_ERROR_NULL_POINTER if there is none, or if it belongs to
// another class.
template <class Object = CameraActionList>
Object* findObject(UnitCamera& camera, u32 objectId, u32 options, Status& status)
{
    CameraActionList* list = objectId == 0 && options & acceptsZero ? &camera.defaultActions
                                                                    : camera.attributes.findAttributeOrValue(objectId);
    auto* object = dynamic_cast<Object*>(list);
    // Compatibility: this error doesn't fit an unknown id, but applications may depend on it.
    if (!object) status.fail(GRABIX_ERROR_NULL_POINTER);
    return object;
}

// Calls `work` with the object, and also with the status if `work` has a parameter for it.
template <class Work, class Object>
void callWork(Work& work, Object& object, Status& status)
{
    if constexpr (std::is_invocable_v<Work, Object&, Status&>)
        work(object, status);
    else
        work(object);
}

template <class Object = CameraActionList, class Work>
i32 withObject(u32 id, u32 options, u32 objectId, Work work)
{
    return withCamera(id, options, [&](UnitCamera& camera, Status& status) {
        if (Object* object = findObject<Object>(camera, objectId, options, status)) callWork(work, *object, status);
    });
}

// Returns a text and its length to the application. Either pointer may be NULL. The application must have asked for the
// length before, because the buffer needs room for the whole text.
inline void returnText(const std::string& text, u32* length, char* buffer)
{
    if (length) *length = static_cast<u32>(text.size());
    if (buffer) std::copy_n(text.c_str(), text.size() + 1, buffer);
}

// Returns the number of the objects and their ids to the application. Either pointer may be NULL.
template <class Objects, class GetId>
void returnIds(const Objects& objects, GetId getId, u32* count, u32* ids)
{
    if (count) *count = static_cast<u32>(objects.size());
    if (ids) std::ranges::transform(objects, ids, getId);
}

} // namespace camerafile
