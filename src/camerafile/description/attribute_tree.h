// The attributes of a camera. One may depend on a value of a list attribute, and then counts only while that value is
// current. A camera file has such a tree, and so has a unit; the unit's is guarded by its board.
#pragma once

#include <memory>
#include <string_view>
#include <unordered_map>

#include "camerafile/description/camera_attribute.h"

class GrabixAcqUnit;

namespace camerafile {

// An id or a name of no attribute, or of the wrong kind of attribute, is GRABIX_ERROR_BAD_CAMERA_ATTRIBUTE.
class CameraAttributeTree {
public:
    CameraAttributeTree() = default;
    CameraAttributeTree(const CameraAttributeTree& source);
    CameraAttributeTree(CameraAttributeTree&&) = default;
    CameraAttributeTree& operator=(CameraAttributeTree&&) = default;
    void copyFrom(const CameraAttributeTree& source) { *this = CameraAttributeTree(source); }

    // ---- Building -------------------------------------------------------------------------------------------------
    // As the last root. The reference lasts until the attribute is deleted.
    CameraAttributeNumeric& createNumeric(std::string name);
    CameraAttributeString& createString(std::string name);

    // Makes a root depend on the name that this value has now.
    void connect(u32 parentId, u32 childId, u32 valueId, Status& status);

    // Renames a value, and what depends on it follows.
    void setValueName(u32 attributeId, CameraActionList& value, const std::string& name, Status& status);

    // Both with all that depends on the attribute. The copy is the last root, and its id is returned.
    u32 copyAttribute(u32 id, Status& status);
    void deleteAttribute(u32 id, Status& status);

    // ---- Looking --------------------------------------------------------------------------------------------------
    CameraActionList* findTicket(u32 id); // an attribute or a value

    // Each is a CameraAttributeNumeric or a CameraAttributeString.
    std::vector<const CameraActionList*> getRoots() const;
    std::vector<const CameraActionList*> getChildren(u32 attributeId, std::string_view valueName, Status& status) const;

    // The attributes that count and their current values, in the order in which their actions run.
    std::vector<CameraActionList*> getActiveLists();

    // ---- Values by name -------------------------------------------------------------------------------------------
    // Of several attributes with one name, one that counts is meant.
    double getNumeric(std::string_view name, Status& status) const; // the displayed value
    u32 getInteger(std::string_view name, Status& status) const;    // the raw value
    std::string getString(std::string_view name, Status& status) const;

    // The unit, whose tree this is, initializes its camera again. It may have another tree afterwards.
    void setNumeric(GrabixAcqUnit& unit, std::string_view name, double value, Status& status);
    void setString(GrabixAcqUnit& unit, std::string_view name, std::string_view valueName, Status& status);

    // ---- What CameraActionList does, for every attribute and every value ------------------------------------------
    void resolveInterfaceActions(std::span<const InterfaceInfo* const> sections);
    bool canConvertInterfaceActions(const InterfaceTypeKey& from, const InterfaceTypeKey& to,
                                    const TargetAttributeList& attributes) const;
    void convertInterfaceActions(const InterfaceTypeKey& from, const InterfaceTypeKey& to,
                                 const TargetAttributeList& attributes, Status& status);

private:
    struct Node {
        std::variant<CameraAttributeNumeric, CameraAttributeString> attribute;
        Node* parent = nullptr;
        std::string valueName;       // of the parent's, on which it depends
        std::vector<Node*> children; // in the order in which they were connected

        CameraActionList& list();
        std::span<CameraActionList> values();
        bool isCurrent(std::string_view valueName) const;
    };
    enum class Branches { all, current };

    static std::vector<Node*> walk(std::span<Node* const> tops, Branches branches);
    Node& addNode(Node node);
    template <class Add>
    Node& addWhole(Add add);
    void copySubtree(Node* top);
    Node* findAttribute(u32 id, Status& status) const;
    template <class Attribute>
    Attribute* findByName(std::string_view name, Status& status) const;
    template <class Attribute, class SetValue>
    void setByName(GrabixAcqUnit& unit, std::string_view name, SetValue setValue, Status& status);
    std::vector<CameraActionList*> getAllLists() const;

    std::vector<std::unique_ptr<Node>> nodes_; // in the order of their making
    std::unordered_map<u32, Node*> nodesById_;
    std::vector<Node*> roots_;
};

} // namespace camerafile
