// All that a camera file says, in memory. The language's parser fills it and its writer prints it; here it meets units.
// One thread uses it at a time, and holds the board of the unit that it passes.
#pragma once

#include <optional>

#include "camerafile/description/attribute_tree.h"

namespace camerafile {

class CameraFileDocument {
public:
    explicit CameraFileDocument(double version) : version(version) {}

    double version;
    std::optional<bool> analog; // else digital; none when the file names no type
    std::string manufacturer, model, creationDate, description;
    std::vector<InterfaceInfo> sections;
    CameraActionList defaultActions{"DefaultAction"};
    CameraAttributeTree attributes;

    // The first section whose key matches, or none. It lasts until a section is added or removed.
    InterfaceInfo* findInterfaceInfo(const InterfaceTypeKey& key);

    // ---- With a unit, whose section is the first that serves its board --------------------------------------------
    bool supportsAcqUnit(const GrabixAcqUnit& unit) const;
    void applyToAcqUnit(GrabixAcqUnit& unit, Status& status) const; // GRABIX_ERROR_CAMERA_FILE_CORRUPT without one
    void captureFromAcqUnit(GrabixAcqUnit& unit, Status& status);   // adds one if there is none
    void removeInterfaceInfo(const GrabixAcqUnit& unit, Status& status);

    // Gives the unit's type of board a section of its own, with zeros to capture into, in the place of one that it had.
    void captureInterfaceInfo(const GrabixAcqUnit& unit, Status& status);

    // ---- Between types of board -----------------------------------------------------------------------------------
    // GRABIX_ERROR_CAMERA_FILE_WRONG_INTERFACE unless there is a section for `from` and none for `to`.
    void copyInterfaceInfo(const InterfaceTypeKey& from, const InterfaceTypeKey& to, Status& status);

    // The section and all interface actions, or, silently, none of them.
    void convertInterfaceInfo(const InterfaceTypeKey& from, const InterfaceTypeKey& to, Status& status);

    // With sections for both, the interface actions for `Mivra` get twins for `Kimro`.
    void convertPairedSections(Status& status);

private:
    void convertInterfaceActions(const InterfaceTypeKey& from, const InterfaceTypeKey& to,
                                 const TargetAttributeList& targetAttributes, Status& status);
};

} // namespace camerafile
