// A named list of actions, which run in the order of the list. The default actions of a camera are such a list, and so
// is each value of a list attribute. Both classes of attributes are derived from it, because an attribute also has
// actions of its own.
#pragma once

#include <span>
#include <string>
#include <variant>
#include <vector>

#include "camerafile/description/actions.h"
#include "camerafile/description/pg_action.h"
#include "camerafile/description/section_conversion.h"
#include "camerafile/description/serial_action.h"

namespace camerafile {

// Tools get the index of the type as the kind of an action, so the order must be that of GRABIX_CAMERA_ACTION_CLOCK and
// the constants after it.
using CameraAction = std::variant<CameraActionClock, CameraActionInterface, CameraActionPG, CameraActionSerial>;

u32 getId(const CameraAction& action);

class CameraActionList : public IdentifiedObject<ObjectKind::list> {
public:
    explicit CameraActionList(std::string name) : name(std::move(name)) {}
    CameraActionList(const CameraActionList&) = default;
    CameraActionList(CameraActionList&&) = default;
    CameraActionList& operator=(const CameraActionList&) = default;
    CameraActionList& operator=(CameraActionList&&) = default;
    virtual ~CameraActionList() = default;

    std::string name;
    std::vector<CameraAction> actions;

    // Adds an action at the end. The reference is valid until the list changes.
    template <class Action>
    Action& createAction()
    {
        return std::get<Action>(actions.emplace_back(std::in_place_type<Action>));
    }

    CameraAction* findAction(u32 id);
    i32 getActionIndex(u32 id) const; // -1 if there is no such action
    void deleteAction(u32 id);

    // Moves an action in front of the action that is at `newIndex` before the move, or to the end if `newIndex` is the
    // number of actions. The moved action gets a new id.
    void moveAction(u32 id, u32 newIndex, Status& status);

    // Must be called when a file and all its sections have been read. Replaces the generic interface actions with one
    // action for each section, and merges interface actions with the same key.
    void resolveInterfaceActions(std::span<const InterfaceInfo* const> sections);

    // Returns true if convertInterfaceActions() can make the list usable on the board type `to`, or has nothing to do.
    bool canConvertInterfaceActions(const InterfaceTypeKey& from, const InterfaceTypeKey& to,
                                    const TargetAttributeList& attributes) const;

    // Adds a converted copy of each interface action for `from` that can be converted, so that the list also works on
    // the board type `to`. Does nothing if the list already has an interface action for `to`.
    void convertInterfaceActions(const InterfaceTypeKey& from, const InterfaceTypeKey& to,
                                 const TargetAttributeList& attributes, Status& status);
};

} // namespace camerafile
