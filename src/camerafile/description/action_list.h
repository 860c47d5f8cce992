// A name and actions that run in their order: the default actions of a camera, one value of a list attribute, and the
// base of both kinds of attribute.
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

// In the order of the kinds' public numbers.
using CameraAction = std::variant<CameraActionClock, CameraActionInterface, CameraActionPG, CameraActionSerial>;

u32 getId(const CameraAction& action);

class CameraActionList : public CameraAttributeTicket<TicketKind::list> {
public:
    explicit CameraActionList(std::string name) : name(std::move(name)) {}
    CameraActionList(const CameraActionList&) = default;
    CameraActionList(CameraActionList&&) = default;
    CameraActionList& operator=(const CameraActionList&) = default;
    CameraActionList& operator=(CameraActionList&&) = default;
    virtual ~CameraActionList() = default;

    std::string name;
    std::vector<CameraAction> actions;

    // At the end of the list. The reference lasts until the list changes again.
    template <class Action>
    Action& createAction()
    {
        return std::get<Action>(actions.emplace_back(std::in_place_type<Action>));
    }

    CameraAction* findAction(u32 id);
    i32 getActionIndex(u32 id) const; // -1 when there is none
    void deleteAction(u32 id);

    // In front of the action that stands at the index now, or to the end. It has a new id afterwards.
    void moveAction(u32 id, u32 newIndex, Status& status);

    // After a file was read, with all its sections: a generic interface action becomes one for each section, and those
    // with the same key become one.
    void resolveInterfaceActions(std::span<const InterfaceInfo* const> sections);

    // Interface actions for one type of board get a converted twin for another, unless the list has one for that.
    bool canConvertInterfaceActions(const InterfaceTypeKey& from, const InterfaceTypeKey& to,
                                    const TargetAttributeList& attributes) const;
    void convertInterfaceActions(const InterfaceTypeKey& from, const InterfaceTypeKey& to,
                                 const TargetAttributeList& attributes, Status& status);
};

} // namespace camerafile
