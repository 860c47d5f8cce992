// The description of the camera that a unit has: attributes, and default actions that run before theirs. The unit owns
// it, and its board guards it.
#pragma once

#include "camerafile/description/attribute_tree.h"
#include "device/unit/camera_description.h"

namespace camerafile {

class UnitCamera final : public CameraDescription {
public:
    CameraAttributeTree attributes;
    CameraActionList defaultActions{"DefaultActions"};

    void copyDefaultActions(const CameraActionList& source) { defaultActions = CameraActionList(source); }

    void resetActions() override;
    void runInitializeActions(GrabixAcqUnit& unit, Status& status) override;
    void runCommitActions(GrabixAcqUnit& unit, Status& status) override;

private:
    template <class Run>
    void runActions(GrabixAcqUnit& unit, Status& status, Run run);
};

// Empty for a unit that never saw a camera file. A change of the unit's state may replace it: ask again afterwards.
UnitCamera& cameraOf(GrabixAcqUnit& unit);

// Gives the unit a description of copies, whole or not at all. They may be a file's, another unit's or its own.
void copyCameraDescription(GrabixAcqUnit& unit, const CameraAttributeTree& attributes,
                           const CameraActionList& defaultActions);

} // namespace camerafile
