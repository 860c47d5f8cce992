// A camera file sets up one unit for its camera. Three analog models have the old style, of sections and keys; all
// others the language with braces. Each operation reads the file anew. The caller holds the board, but others have it
// while the disk works: afterwards the unit may be in any state, even closed.
#pragma once

#include <string>

#include "configfiles/disk.h"

class GrabixAcqUnit;

// A name with a separator is a path; any other is looked for in the folder of camera files.
std::string pathOfCameraFile(const std::string& name);

// The name that the unit has for a channel, or for its present one. Above 3 it is GRABIX_ERROR_INVALID_CHANNEL.
std::string cameraFileOfChannel(const GrabixAcqUnit& unit, u32 channel, Status& status);
std::string cameraFileOfChannel(const GrabixAcqUnit& unit, Status& status);
bool namesCameraFile(u32 attribute);

// The header is the names and the types of board that the file serves as it stands, without an upgrade.
enum class FilePart { header, whole };

struct CameraNames {
    std::string manufacturer, model;
};

// A camera file as it was read.
struct CameraText {
    std::string path, text;
    Status reading;         // GRABIX_ERROR_FILE_NOT_FOUND when it couldn't be read
    bool isMissing = false; // then no store can undo anything
};

// By its name. The caller holds no board.
CameraText readCameraText(const std::string& name);

// One file in memory, for one operation on one unit. Only save changes the disk, and never after an error.
class CameraFile {
public:
    virtual ~CameraFile() = default;

    virtual void open(FilePart part, Status& status) = 0; // the file must serve the unit
    virtual std::string write(Status& status) = 0;

    // False when the file has been changed since it was read: then the whole has to be done anew, or that were lost.
    [[nodiscard]] bool save(Status& status);

    // For a store, in place of an open that failed with that error.
    virtual void beginAnew(i32 openError, Status& status) = 0;

    virtual void applyToAcqUnit(Status& status) = 0;
    virtual void captureFromAcqUnit(Status& status) = 0;

    // These answer with what could be read, also after an error.
    virtual bool isInterfaceSupported() const = 0;
    virtual bool isCurrentVersion() const = 0;
    virtual CameraNames getNames() const = 0;
    virtual void setNames(const CameraNames& names) = 0;

    // Only the new style has a section for each type of board; the old answers GRABIX_ERROR_CANNOT_PERFORM.
    virtual void load(FilePart part, Status& status);
    virtual void addInterface(Status& status);
    virtual void removeInterface(Status& status);

protected:
    CameraFile(GrabixAcqUnit& unit, CameraText stored, i32 saveError)
        : unit_(unit), stored_(std::move(stored)), saveError_(saveError)
    {
    }

    GrabixAcqUnit& unit_;
    const CameraText stored_;
    OldFile old_ = OldFile::replace;

private:
    const i32 saveError_;
};

bool hasOldStyleFiles(const GrabixAcqUnit& unit);

// For a unit in Open. It can fail halfway, so it runs as a change of device/unit/reopen.h.
void loadCameraConfig(GrabixAcqUnit& unit, const CameraText& stored, Status& status);

// Reads it while the board is held: only for boards with a single port, whose video input changes.
void loadCameraConfig(GrabixAcqUnit& unit, const std::string& name, Status& status);

// A file that is missing is made. One that doesn't open for the unit is set aside if it is of the new style, and an
// error if of the old. One that can't be read is an error in both.
void storeCameraConfig(GrabixAcqUnit& unit, const std::string& name, Status& status);

// The same for the file of the present channel, whose name it returns.
std::string storeCameraConfigOfChannel(GrabixAcqUnit& unit, Status& status);

// What a store makes of such a file. Empty after an error.
std::string writeCameraConfig(GrabixAcqUnit& unit, const CameraText& old, Status& status);

void addInterfaceToCameraFile(GrabixAcqUnit& unit, const std::string& name, Status& status);
void removeInterfaceFromCameraFile(GrabixAcqUnit& unit, const std::string& name, Status& status);
bool isInterfaceSupportedByCameraFile(GrabixAcqUnit& unit, const std::string& name, FilePart part);

// Neither style keeps such a text, so this always fails.
void getCameraFileErrorText(GrabixAcqUnit& unit, const std::string& name, Status& status);

CameraNames getManufacturerAndModel(GrabixAcqUnit& unit, const std::string& name, Status& status);
void setManufacturerAndModel(GrabixAcqUnit& unit, const std::string& name, const CameraNames& names,
                             Status& status); // stores the unit's settings too

struct CameraHeaderInfo {
    bool supported = false;
    CameraNames names;
};

// With `reconcile` an older file is upgraded, and saved so if it then serves the unit.
enum class OlderFile { leave, reconcile };
CameraHeaderInfo getCameraHeaderInfo(GrabixAcqUnit& unit, const std::string& name, OlderFile older, Status& status);
