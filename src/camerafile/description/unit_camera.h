// The camera description of a unit: the attributes of the camera, and the default actions, which run before those of
// the attributes. The unit owns the description, and the lock of the board guards it.
#pragma once

#include "camerafile/description/attribute_tree.h"
#include "device/unit/camera_description.h"

namespace camerafile {

class UnitCamera final : public CameraDescription {
public:
    CameraAttributeTree attributes;
    // Compatibility: applications can see this name. When a file has been loaded, it is "DefaultAction".
    CameraActionList defaultActions{"DefaultActions"};

    void copyDefaultActions(const CameraActionList& source) { defaultActions = CameraActionList(source); }

    void resetActions() override;
    void runInitializeActions(GrabixAcqUnit& unit, Status& status) override;
    void runCommitActions(GrabixAcqUnit& unit, Status& status) override;

private:
    template <class Run>
    void runActions(GrabixAcqUnit& unit, Status& status, Run run);
};

// Returns the camera description of the unit. It is empty if the unit has never loaded a camera file. A change of the
// unit's state can replace the description, so call this function again afterwards.
UnitCamera& cameraOf(GrabixAcqUnit& unit);

// Gives the unit a new camera description with copies of the attributes and actions. They may belong to a camera file,
// to another unit, or to the same unit. If memory runs out, the unit keeps its old description.
void copyCameraDescription(GrabixAcqUnit& unit, const CameraAttributeTree& attributes,
                           const CameraActionList& defaultActions);

} // namespace camerafile
