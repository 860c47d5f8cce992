// The attributes of a camera. An attribute can depend on a value of a list attribute. Then it is active only while the
// list attribute is active and has this value. Each camera file has a tree of attributes, and so has each unit. The
// lock of the board guards the tree of a unit.
#pragma once

#include <memory>
#include <string_view>
#include <unordered_map>

#include "camerafile/description/camera_attribute.h"

class GrabixAcqUnit;

namespace camerafile {

// The functions fail with GRABIX_ERROR_BAD_CAMERA_ATTRIBUTE if there is no attribute with this id or name, or if the
// attribute has the wrong type.
class CameraAttributeTree {
public:
    CameraAttributeTree() = default;
    CameraAttributeTree(const CameraAttributeTree& source);
    CameraAttributeTree(CameraAttributeTree&&) = default;
    CameraAttributeTree& operator=(CameraAttributeTree&&) = default;
    void copyFrom(const CameraAttributeTree& source) { *this = CameraAttributeTree(source); }

    // ---- Building -------------------------------------------------------------------------------------------------
    // Both add an attribute as the last root. The reference is valid until the attribute is deleted.
    CameraAttributeNumeric& createNumeric(std::string name);
    CameraAttributeString& createString(std::string name);

    // Makes the attribute `childId`, which must be a root, depend on a value of the list attribute `parentId`. The tree
    // stores the present name of the value, so use setValueName() to rename it.
    void connect(u32 parentId, u32 childId, u32 valueId, Status& status);

    // Renames a value of a list attribute. Attributes that depend on the value then depend on the new name.
    void setValueName(u32 attributeId, CameraActionList& value, const std::string& name, Status& status);

    // Both functions include all attributes that depend on this one. copyAttribute() adds the copy as the last root,
    // and returns its id.
    u32 copyAttribute(u32 id, Status& status);
    void deleteAttribute(u32 id, Status& status);

    // ---- Searching ------------------------------------------------------------------------------------------------
    CameraActionList* findAttributeOrValue(u32 id); // nullptr if there is none

    // Both functions return attributes, so each object is a CameraAttributeNumeric or a CameraAttributeString.
    std::vector<const CameraActionList*> getRoots() const;
    std::vector<const CameraActionList*> getChildren(u32 attributeId, std::string_view valueName, Status& status) const;

    // Returns the active attributes and their current values, in the order in which their actions run.
    std::vector<CameraActionList*> getActiveLists();

    // ---- Values by name -------------------------------------------------------------------------------------------
    // If several attributes have the same name, these functions use the first active one. If none is active, they use
    // the one that was created first.
    double getNumeric(std::string_view name, Status& status) const; // the displayed value
    u32 getInteger(std::string_view name, Status& status) const;    // the raw value
    std::string getString(std::string_view name, Status& status) const;

    // Both set the value, and initialize the camera again, which drops the setup and runs the actions. But those that
    // send commands run only at the next commit. Both fail with GRABIX_ERROR_ACQUISITION_IN_PROGRESS while the unit is
    // acquiring. `unit` must be the unit that has this tree. Don't use the tree afterwards, because the unit may have
    // another one.
    void setNumeric(GrabixAcqUnit& unit, std::string_view name, double value, Status& status);
    void setString(GrabixAcqUnit& unit, std::string_view name, std::string_view valueName, Status& status);

    // ---- Like the functions of CameraActionList, but for all attributes and values --------------------------------
    void resolveInterfaceActions(std::span<const InterfaceInfo* const> sections);
    bool canConvertInterfaceActions(const InterfaceTypeKey& from, const InterfaceTypeKey& to,
                                    const TargetAttributeList& attributes) const;
    void convertInterfaceActions(const InterfaceTypeKey& from, const InterfaceTypeKey& to,
                                 const TargetAttributeList& attributes, Status& status);

private:
    struct Node {
        std::variant<CameraAttributeNumeric, CameraAttributeString> attribute;
        Node* parent = nullptr;
        std::string valueName;       // the value of the parent that this attribute depends on
        std::vector<Node*> children; // in the order in which they were connected

        CameraActionList& list();
        std::span<CameraActionList> values();
        bool isCurrent(std::string_view valueName) const;
    };
    enum class Branches { all, current };

    static std::vector<Node*> walk(std::span<Node* const> tops, Branches branches);
    Node& addNode(Node node);
    template <class Add>
    Node& addAllOrNothing(Add add);
    void copySubtree(Node* top);
    Node* findAttribute(u32 id, Status& status) const;
    template <class Attribute>
    Attribute* findByName(std::string_view name, Status& status) const;
    template <class Attribute, class SetValue>
    void setByName(GrabixAcqUnit& unit, std::string_view name, SetValue setValue, Status& status);
    std::vector<CameraActionList*> getAllLists() const;

    std::vector<std::unique_ptr<Node>> nodes_; // in the order of their creation
    std::unordered_map<u32, Node*> nodesById_;
    std::vector<Node*> roots_;
};

} // namespace camerafile
