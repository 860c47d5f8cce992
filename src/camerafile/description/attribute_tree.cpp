#include "camerafile/description/attribute_tree.h"

#include <algorithm>

#include "device/unit/acq_unit.h"
#include "device/unit/reopen.h"
#include "platform/text.h"

namespace camerafile {

CameraActionList& CameraAttributeTree::Node::list()
{
    return std::visit([](CameraActionList& list) -> CameraActionList& { return list; }, attribute);
}

std::span<CameraActionList> CameraAttributeTree::Node::values()
{
    auto* choice = std::get_if<CameraAttributeString>(&attribute);
    return choice ? choice->values : std::span<CameraActionList>();
}

bool CameraAttributeTree::Node::isCurrent(std::string_view valueName) const
{
    const auto* choice = std::get_if<CameraAttributeString>(&attribute);
    return choice && equalsIgnoringCase(choice->current, valueName);
}

// Returns `tops` and all nodes below them, each node before its children. Branches::current leaves out attributes that
// depend on a value other than the current one. The function isn't recursive, because tools can build a tree of any
// depth.
std::vector<CameraAttributeTree::Node*> CameraAttributeTree::walk(std::span<Node* const> tops, Branches branches)
{
    std::vector<Node*> visited, pending(tops.rbegin(), tops.rend());
    while (!pending.empty()) {
        Node* node = pending.back();
        pending.pop_back();
        visited.push_back(node);
        std::copy_if(node->children.rbegin(), node->children.rend(), std::back_inserter(pending),
                     [&](const Node* child) { return branches == Branches::all || node->isCurrent(child->valueName); });
    }
    return visited;
}

// ---- Building -----------------------------------------------------------------------------------------------------

CameraAttributeTree::CameraAttributeTree(const CameraAttributeTree& source)
{
    for (Node* root : source.roots_) copySubtree(root);
}

CameraAttributeTree::Node& CameraAttributeTree::addNode(Node node)
{
    Node& added = *nodes_.emplace_back(std::make_unique<Node>(std::move(node)));
    nodesById_.emplace(added.list().getId(), &added);
    (added.parent ? added.parent->children : roots_).push_back(&added);
    return added;
}

// Calls `add`, which must add a root and everything below it, and returns this root. If memory runs out, removes the
// nodes that `add` has already added.
template <class Add>
CameraAttributeTree::Node& CameraAttributeTree::addAllOrNothing(Add add)
{
    const std::size_t nodeCount = nodes_.size(), rootCount = roots_.size();
    try {
        add();
        return *roots_.back();
    } catch (...) {
        for (; nodes_.size() > nodeCount; nodes_.pop_back()) nodesById_.erase(nodes_.back()->list().getId());
        roots_.resize(rootCount);
        throw;
    }
}

CameraAttributeNumeric& CameraAttributeTree::createNumeric(std::string name)
{
    Node& node = addAllOrNothing([&] { addNode({CameraAttributeNumeric(std::move(name))}); });
    return std::get<CameraAttributeNumeric>(node.attribute);
}

CameraAttributeString& CameraAttributeTree::createString(std::string name)
{
    Node& node = addAllOrNothing([&] { addNode({CameraAttributeString(std::move(name))}); });
    return std::get<CameraAttributeString>(node.attribute);
}

void CameraAttributeTree::copySubtree(Node* top)
{
    std::unordered_map<const Node*, Node*> copies = {{top->parent, nullptr}};
    for (const Node* node : walk({&top, 1}, Branches::all))
        copies[node] = &addNode({node->attribute, copies.at(node->parent), node->valueName});
}

u32 CameraAttributeTree::copyAttribute(u32 id, Status& status)
{
    Node* node = findAttribute(id, status);
    return node ? addAllOrNothing([&] { copySubtree(node); }).list().getId() : 0;
}

void CameraAttributeTree::connect(u32 parentId, u32 childId, u32 valueId, Status& status)
{
    Node* parent = findAttribute(parentId, status);
    Node* child = findAttribute(childId, status);
    if (status.failed()) return;
    auto* choice = std::get_if<CameraAttributeString>(&parent->attribute);
    const CameraActionList* value = choice ? choice->findValue(valueId) : nullptr;
    if (!value) value = findAttributeOrValue(valueId);
    const Node* parentsRoot = parent;
    while (parentsRoot->parent) parentsRoot = parentsRoot->parent;
    if (!value || child->parent || child == parentsRoot) return status.fail(GRABIX_ERROR_BAD_CAMERA_ATTRIBUTE);

    child->valueName = value->name;
    parent->children.push_back(child);
    child->parent = parent;
    // Search from the end, because the child is the last root while a file is read.
    roots_.erase(std::find(roots_.rbegin(), roots_.rend(), child).base() - 1);
}

void CameraAttributeTree::setValueName(u32 attributeId, CameraActionList& value, const std::string& name,
                                       Status& status)
{
    const Node* node = findAttribute(attributeId, status);
    if (!node) return;
    for (Node* child : node->children)
        if (equalsIgnoringCase(child->valueName, value.name)) child->valueName = name;
    value.name = name;
}

void CameraAttributeTree::deleteAttribute(u32 id, Status& status)
{
    Node* top = findAttribute(id, status);
    if (!top) return;
    for (Node* node : walk({&top, 1}, Branches::all)) nodesById_.erase(node->list().getId());
    std::erase(top->parent ? top->parent->children : roots_, top);
    std::erase_if(nodes_, [&](const auto& node) { return !nodesById_.contains(node->list().getId()); });
}

// ---- Searching ----------------------------------------------------------------------------------------------------

CameraAttributeTree::Node* CameraAttributeTree::findAttribute(u32 id, Status& status) const
{
    const auto found = nodesById_.find(id);
    if (found == nodesById_.end()) status.fail(GRABIX_ERROR_BAD_CAMERA_ATTRIBUTE);
    return status.ok() ? found->second : nullptr;
}

CameraActionList* CameraAttributeTree::findAttributeOrValue(u32 id)
{
    if (const auto found = nodesById_.find(id); found != nodesById_.end()) return &found->second->list();
    for (const auto& node : nodes_)
        for (CameraActionList& value : node->values())
            if (value.getId() == id) return &value;
    return nullptr;
}

std::vector<const CameraActionList*> CameraAttributeTree::getRoots() const
{
    std::vector<const CameraActionList*> roots;
    for (Node* root : roots_) roots.push_back(&root->list());
    return roots;
}

std::vector<const CameraActionList*> CameraAttributeTree::getChildren(u32 attributeId, std::string_view valueName,
                                                                      Status& status) const
{
    std::vector<const CameraActionList*> children;
    if (const Node* node = findAttribute(attributeId, status))
        for (Node* child : node->children)
            if (equalsIgnoringCase(child->valueName, valueName)) children.push_back(&child->list());
    return children;
}

std::vector<CameraActionList*> CameraAttributeTree::getActiveLists()
{
    std::vector<CameraActionList*> lists;
    for (Node* node : walk(roots_, Branches::current)) {
        lists.push_back(&node->list());
        for (CameraActionList& value : node->values())
            if (node->isCurrent(value.name)) lists.push_back(&value);
    }
    return lists;
}

std::vector<CameraActionList*> CameraAttributeTree::getAllLists() const
{
    std::vector<CameraActionList*> lists;
    for (const auto& node : nodes_) {
        lists.push_back(&node->list());
        for (CameraActionList& value : node->values()) lists.push_back(&value);
    }
    return lists;
}

// ---- Values by name -----------------------------------------------------------------------------------------------

template <class Attribute>
Attribute* CameraAttributeTree::findByName(std::string_view name, Status& status) const
{
    const auto firstNamed = [&](const auto& nodes) -> Node* {
        for (const auto& node : nodes)
            if (equalsIgnoringCase(node->list().name, name)) return &*node;
        return nullptr;
    };
    Node* node = firstNamed(walk(roots_, Branches::current));
    if (!node) node = firstNamed(nodes_);
    Attribute* attribute = node ? std::get_if<Attribute>(&node->attribute) : nullptr;
    if (!attribute) status.fail(GRABIX_ERROR_BAD_CAMERA_ATTRIBUTE);
    return status.ok() ? attribute : nullptr;
}

double CameraAttributeTree::getNumeric(std::string_view name, Status& status) const
{
    const auto* attribute = findByName<CameraAttributeNumeric>(name, status);
    return attribute ? attribute->getDisplayedCurrent() : 0;
}

u32 CameraAttributeTree::getInteger(std::string_view name, Status& status) const
{
    const auto* attribute = findByName<CameraAttributeNumeric>(name, status);
    return attribute ? static_cast<u32>(attribute->current) : 0;
}

std::string CameraAttributeTree::getString(std::string_view name, Status& status) const
{
    const auto* attribute = findByName<CameraAttributeString>(name, status);
    return attribute ? attribute->current : std::string();
}

template <class Attribute, class SetValue>
void CameraAttributeTree::setByName(GrabixAcqUnit& unit, std::string_view name, SetValue setValue, Status& status)
{
    if (unit.isAcquiring()) return status.fail(GRABIX_ERROR_ACQUISITION_IN_PROGRESS);
    auto* attribute = findByName<Attribute>(name, status);
    if (!attribute) return;
    const auto keptAlive = unit.camera(); // keeps `attribute` alive if the unit gets another camera
    const auto old = attribute->current;
    withCameraInitializedAgain(
        unit, status, [&] { setValue(*attribute); }, [&] { attribute->current = old; });
}

void CameraAttributeTree::setNumeric(GrabixAcqUnit& unit, std::string_view name, double value, Status& status)
{
    setByName<CameraAttributeNumeric>(
        unit, name, [&](CameraAttributeNumeric& attribute) { attribute.setValue(value, status); }, status);
}

void CameraAttributeTree::setString(GrabixAcqUnit& unit, std::string_view name, std::string_view valueName,
                                    Status& status)
{
    setByName<CameraAttributeString>(
        unit, name, [&](CameraAttributeString& attribute) { attribute.current = valueName; }, status);
}

// ---- Interface actions --------------------------------------------------------------------------------------------

void CameraAttributeTree::resolveInterfaceActions(std::span<const InterfaceInfo* const> sections)
{
    for (CameraActionList* list : getAllLists()) list->resolveInterfaceActions(sections);
}

bool CameraAttributeTree::canConvertInterfaceActions(const InterfaceTypeKey& from, const InterfaceTypeKey& to,
                                                     const TargetAttributeList& attributes) const
{
    return std::ranges::all_of(getAllLists(), [&](const CameraActionList* list) {
        return list->canConvertInterfaceActions(from, to, attributes);
    });
}

void CameraAttributeTree::convertInterfaceActions(const InterfaceTypeKey& from, const InterfaceTypeKey& to,
                                                  const TargetAttributeList& attributes, Status& status)
{
    for (CameraActionList* list : getAllLists()) list->convertInterfaceActions(from, to, attributes, status);
}

} // namespace camerafile
