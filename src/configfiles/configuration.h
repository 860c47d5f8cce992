// A unit's whole configuration: its interface file with the camera file that this names, or a copy of another unit's.
// Deployment comes before all that takes a name.
#pragma once

#include <string>
#include <vector>

#include "camerafile/description/attribute_binder.h"
#include "camerafile/description/unit_camera.h"
#include "device/inventory/board_reference.h"

// Opens a port of the board whose serial number the interface file holds. Nothing is loaded yet.
BoardReference openByName(const std::string& interfaceFile, u32 port, Status& status);

// For a unit in Open, which begins with its defaults again. It can fail halfway, so it runs as a change of
// device/unit/reopen.h.
void loadConfiguration(GrabixAcqUnit& unit, const std::string& interfaceFile, Status& status);
void storeConfiguration(GrabixAcqUnit& unit, const std::string& interfaceFile, Status& status);

// Taken while the one board is held and given while the other is, so that nobody holds two.
class ConfigurationCopy {
public:
    explicit ConfigurationCopy(GrabixAcqUnit& source); // without what can't be read

    void applyToAcqUnit(GrabixAcqUnit& destination) const; // without what its state or its model refuses

private:
    const BoardModel& model_; // another one keeps the names of its camera files, for it can't read these
    camerafile::CameraAttributeTree cameraAttributes_;
    camerafile::CameraActionList defaultActions_;
    std::vector<camerafile::AttributeBinder> values_;
};
