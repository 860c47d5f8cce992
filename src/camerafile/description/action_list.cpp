#include "camerafile/description/action_list.h"

#include <algorithm>
#include <optional>

#include "grabix/attributes.h"

namespace camerafile {

// A vector that grows copies its elements if moving them could throw, and a copy gets a new id. So moving must not
// throw.
static_assert(std::is_nothrow_move_constructible_v<CameraAction>);
static_assert(std::is_nothrow_move_constructible_v<CameraActionList>);
static_assert(std::is_nothrow_move_constructible_v<PGDurationExpression>);

namespace {

// Returns the settings of an interface action whose key matches, and nullptr for all other actions.
template <class Action>
auto* settingsMatching(Action& action, const InterfaceTypeKey& key)
{
    auto* interface = std::get_if<CameraActionInterface>(&action);
    return interface && interface->settings.key.matches(key) ? &interface->settings : nullptr;
}

bool hasActionFor(const std::vector<CameraAction>& actions, const InterfaceTypeKey& key)
{
    return std::ranges::any_of(actions, [&](const CameraAction& action) { return settingsMatching(action, key); });
}

// If an action for a Kimro or a Mivra has taps but no pixel depth, copies the depth from the section for this board.
// When the action is converted for a third-generation board, the depth is needed to check the taps and to choose the
// bitstream. (An action for a Mivra is converted for a Kimro first.)
void addBitDepth(InterfaceInfo& settings, std::span<const InterfaceInfo* const> sections)
{
    const u32 type = settings.key.value;
    if (type != keyOfModel(Kimro).value && type != keyOfModel(Mivra).value) return;
    if (settings.countTaps() == 0 || settings.findValue<u32>(IMG_ATTR_BITSPERPIXEL)) return;
    const auto section =
        std::ranges::find_if(sections, [&](const InterfaceInfo* one) { return one->servesBoardType(type); });
    if (section == sections.end()) return;
    if (const u32* depth = (*section)->findValue<u32>(IMG_ATTR_BITSPERPIXEL))
        settings.setValueU32(IMG_ATTR_BITSPERPIXEL, *depth);
}

} // namespace

u32 getId(const CameraAction& action)
{
    return std::visit([](const auto& one) { return one.getId(); }, action);
}

CameraAction* CameraActionList::findAction(u32 id)
{
    const i32 index = getActionIndex(id);
    return index < 0 ? nullptr : &actions[index];
}

i32 CameraActionList::getActionIndex(u32 id) const
{
    const auto found = std::ranges::find(actions, id, camerafile::getId);
    return found == actions.end() ? -1 : static_cast<i32>(found - actions.begin());
}

void CameraActionList::deleteAction(u32 id)
{
    if (const i32 index = getActionIndex(id); index >= 0) actions.erase(actions.begin() + index);
}

void CameraActionList::moveAction(u32 id, u32 newIndex, Status& status)
{
    const CameraAction* action = findAction(id);
    if (!action || newIndex > actions.size()) return status.fail(GRABIX_ERROR_NULL_POINTER);
    actions.insert(actions.begin() + newIndex, CameraAction(*action));
    deleteAction(id);
}

void CameraActionList::resolveInterfaceActions(std::span<const InterfaceInfo* const> sections)
{
    std::vector<CameraAction> resolved;
    // The key and the index of each interface action in `resolved`.
    std::vector<std::pair<InterfaceTypeKey, std::size_t>> places;
    const auto settingsAt = [&](std::size_t place) -> InterfaceInfo& {
        return std::get<CameraActionInterface>(resolved[place]).settings;
    };
    const auto add = [&](CameraActionInterface action) {
        for (const auto& [key, place] : places)
            if (key.matches(action.settings.key)) return settingsAt(place).merge(action.settings);
        places.emplace_back(action.settings.key, resolved.size());
        resolved.emplace_back(std::move(action));
    };

    // Merge the generic actions first, and then copy the result for each section. Copying each generic action would
    // have the same result, but make many more copies.
    std::optional<CameraActionInterface> generic;
    for (CameraAction& action : actions) {
        auto* interface = std::get_if<CameraActionInterface>(&action);
        if (!interface)
            resolved.push_back(std::move(action));
        else if (!interface->isGeneric())
            add(std::move(*interface));
        else if (generic)
            generic->settings.merge(interface->settings);
        else
            generic = std::move(*interface);
    }
    for (std::size_t i = 0; generic && i < sections.size(); ++i) {
        generic->settings.key = sections[i]->key;
        add(*generic);
    }
    for (const auto& [key, place] : places) addBitDepth(settingsAt(place), sections);
    actions = std::move(resolved);
}

// Compatibility: if the list has several actions for `from`, only the last one is checked.
bool CameraActionList::canConvertInterfaceActions(const InterfaceTypeKey& from, const InterfaceTypeKey& to,
                                                  const TargetAttributeList& attributes) const
{
    const InterfaceInfo* last = nullptr;
    for (const CameraAction& action : actions)
        if (const InterfaceInfo* settings = settingsMatching(action, from)) last = settings;
    return !last || hasActionFor(actions, to) || canConvertInterfaceInfo(from, to, *last, attributes);
}

void CameraActionList::convertInterfaceActions(const InterfaceTypeKey& from, const InterfaceTypeKey& to,
                                               const TargetAttributeList& attributes, Status& status)
{
    if (hasActionFor(actions, to)) return;
    for (std::size_t i = 0, count = actions.size(); i < count && status.ok(); ++i) {
        const InterfaceInfo* settings = settingsMatching(actions[i], from);
        if (!settings || !canConvertInterfaceInfo(from, to, *settings, attributes)) continue;
        InterfaceInfo converted = convertInterfaceInfo(from, to, *settings, attributes, status);
        if (status.ok()) createAction<CameraActionInterface>().settings = std::move(converted);
    }
}

} // namespace camerafile
