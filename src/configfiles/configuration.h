// A unit's whole configuration: its interface file with the camera file that this names, or a copy of another unit's.
// Deployment comes before all that takes a name.
#pragma once

#include <string>
#include <vector>

#include "camerafile/description/attribute_binder.h"
#include "camerafile/description/unit_camera.h"
#include "configfiles/camera_file.h"
#include "configfiles/interface_file.h"
#include "device/inventory/board_reference.h"

// An interface file, and the camera file that it names for a port, as they were read. The caller holds no board.
struct StoredConfiguration {
    std::string name;
    Status reading; // of the interface file, which is there if it didn't fail
    std::optional<InterfaceFile> interfaceFile;
    std::optional<CameraText> cameraFile;
};
StoredConfiguration readConfiguration(const std::string& interfaceFile, u32 port);

// Opens a port of the board whose serial number the interface file holds. Nothing is loaded yet.
BoardReference openStored(const StoredConfiguration& stored, u32 port, Status& status);

// For a unit in Open, which begins with its defaults again when it gets the whole. Either can fail halfway, so it runs
// as a change of device/unit/reopen.h.
void loadConfiguration(GrabixAcqUnit& unit, StoredConfiguration& stored, Status& status);
void loadInterfaceConfig(GrabixAcqUnit& unit, StoredConfiguration& stored, Status& status);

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
