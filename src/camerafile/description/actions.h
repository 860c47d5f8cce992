// What is done for a camera when its unit changes state. Actions are plain values that know neither their list nor a
// unit. Here are the two simple ones; pg_action.h and serial_action.h have the others.
#pragma once

#include "camerafile/description/interface_info.h"
#include "camerafile/description/ticket.h"
#include "runtime/status.h"

class GrabixAcqUnit;

namespace camerafile {

class CameraActionList;
class CameraAttributeNumeric;
class CameraAttributeTree;

// Where an action runs.
struct ActionContext {
    GrabixAcqUnit& unit;
    const CameraAttributeTree& attributes;   // the unit's
    const CameraAttributeNumeric* attribute; // whose action it is; none for the actions of any other list
};

// Sets the board's master clock.
struct CameraActionClock : CameraAttributeTicket<TicketKind::clockAction> {
    double frequency = 0;           // megahertz
    bool useBoundAttribute = false; // the frequency is the value of the numeric attribute whose action this is
    bool useFormattedValue = false; // its displayed value, not the raw one

    // GRABIX_ERROR_CAMERA_FILE_CORRUPT unless the list that holds the action is a numeric attribute.
    void bindAttribute(const CameraActionList& owner, Status& status);

    void runAtInitialize(const ActionContext& context, Status& status) const;
};

// Applies its settings on the boards that their key serves. It is generic while that key is {0, 0}.
struct CameraActionInterface : CameraAttributeTicket<TicketKind::interfaceAction> {
    InterfaceInfo settings;

    bool isGeneric() const;

    void runAtInitialize(const ActionContext& context, Status& status) const;
};

} // namespace camerafile
