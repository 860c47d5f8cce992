#include "camerafile/description/unit_camera.h"

#include "device/unit/acq_unit.h"

namespace camerafile {

// Runs the default actions, and then the actions of the active attributes and their current values. Stops after an
// error. Also stops if an action has replaced the camera description of the unit, because it has switched to a video
// input with another camera file.
template <class Run>
void UnitCamera::runActions(GrabixAcqUnit& unit, Status& status, Run run)
{
    std::vector<CameraActionList*> lists = attributes.getActiveLists();
    lists.insert(lists.begin(), &defaultActions);
    for (CameraActionList* list : lists) {
        const ActionContext context{unit, attributes, dynamic_cast<const CameraAttributeNumeric*>(list)};
        for (CameraAction& action : list->actions) {
            if (status.failed() || unit.camera().get() != this) return;
            std::visit([&](auto& one) { run(one, context); }, action);
        }
    }
}

void UnitCamera::resetActions()
{
    for (CameraAction& action : defaultActions.actions)
        if (auto* pattern = std::get_if<CameraActionPG>(&action)) pattern->reset();
}

void UnitCamera::runInitializeActions(GrabixAcqUnit& unit, Status& status)
{
    std::vector<CameraActionPG*> firstRuns;
    runActions(unit, status, [&]<class Action>(Action& action, const ActionContext& context) {
        if constexpr (std::is_same_v<Action, CameraActionPG>)
            if (!action.hasRun()) firstRuns.push_back(&action);
        if constexpr (!std::is_same_v<Action, CameraActionSerial>) action.runAtInitialize(context, status);
    });
    // After an error, the unit gets its former settings back. So these actions must set everything again the next time.
    if (status.failed())
        for (CameraActionPG* action : firstRuns) action->reset();
}

void UnitCamera::runCommitActions(GrabixAcqUnit& unit, Status& status)
{
    runActions(unit, status, [&]<class Action>(Action& action, const ActionContext& context) {
        if constexpr (std::is_same_v<Action, CameraActionSerial>) action.runAtCommit(context, status);
    });
}

UnitCamera& cameraOf(GrabixAcqUnit& unit)
{
    if (!unit.camera()) unit.setCamera(std::make_shared<UnitCamera>());
    return static_cast<UnitCamera&>(*unit.camera());
}

void copyCameraDescription(GrabixAcqUnit& unit, const CameraAttributeTree& attributes,
                           const CameraActionList& defaultActions)
{
    auto camera = std::make_shared<UnitCamera>();
    camera->attributes.copyFrom(attributes);
    camera->copyDefaultActions(defaultActions);
    unit.setCamera(std::move(camera));
}

} // namespace camerafile
