// The frame of the exports that read and edit a camera's description, and the ways in which they hand results out.
#pragma once

#include <algorithm>

#include "api/export_frame.h"
#include "camerafile/description/unit_camera.h"

namespace camerafile {

// What an export asks for and accepts.
enum Marks : u32 {
    anyState = 0,
    needsOpen = 1, // GRABIX_STATE_OPEN and no other
    ownerZero = 2, // the object 0 is the list of default actions
};

template <class Work>
i32 withCamera(u32 id, u32 marks, Work work)
{
    return withUnit(id, [&](GrabixAcqUnit& unit, Status& status) {
        if (marks & needsOpen && unit.executionState() != ExecutionState::Open)
            return status.fail(GRABIX_ERROR_ALREADY_INITIALIZED);
        work(cameraOf(unit), status);
    });
}

// An id that names no object of the class counts as a pointer that is NULL.
template <class Object = CameraActionList>
Object* findObject(UnitCamera& camera, u32 objectId, u32 marks, Status& status)
{
    CameraActionList* list =
        objectId == 0 && marks & ownerZero ? &camera.defaultActions : camera.attributes.findTicket(objectId);
    auto* object = dynamic_cast<Object*>(list);
    if (!object) status.fail(GRABIX_ERROR_NULL_POINTER);
    return object;
}

// Calls the work with the status too, if it wants that.
template <class Work, class Object>
void workOn(Work& work, Object& object, Status& status)
{
    if constexpr (std::is_invocable_v<Work, Object&, Status&>)
        work(object, status);
    else
        work(object);
}

template <class Object = CameraActionList, class Work>
i32 withObject(u32 id, u32 marks, u32 objectId, Work work)
{
    return withCamera(id, marks, [&](UnitCamera& camera, Status& status) {
        if (Object* object = findObject<Object>(camera, objectId, marks, status)) workOn(work, *object, status);
    });
}

// The caller has asked for the room before. What is NULL isn't wanted.
inline void giveText(const std::string& text, u32* length, char* buffer)
{
    if (length) *length = static_cast<u32>(text.size());
    if (buffer) std::copy_n(text.c_str(), text.size() + 1, buffer);
}

template <class Objects, class GetId>
void giveIds(const Objects& objects, GetId getId, u32* count, u32* ids)
{
    if (count) *count = static_cast<u32>(objects.size());
    if (ids) std::ranges::transform(objects, ids, getId);
}

} // namespace camerafile
