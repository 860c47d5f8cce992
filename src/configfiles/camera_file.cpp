#include "configfiles/camera_file.h"

#include <algorithm>

#include "configfiles/disk.h"
#include "configfiles/new_style_camera_file.h"
#include "configfiles/old_style_camera_file.h"
#include "device/unit/acq_unit.h"
#include "grabix/attributes.h"

std::string pathOfCameraFile(const std::string& name)
{
    if (hasSeparator(name)) return name;
    // Without a folder the file can't be opened, and that is reported. Lack of memory must not pass for a missing file.
    Status asking;
    std::string path = pathInCameraFolder(name, asking);
    if (asking.code() == GRABIX_ERROR_OUT_OF_MEMORY) throw std::bad_alloc();
    return path;
}

static constexpr u32 ChannelCameraFileIds[] = {IMG_ATTR_CH0_CAMERA_FILE, IMG_ATTR_CH1_CAMERA_FILE,
                                               IMG_ATTR_CH2_CAMERA_FILE, IMG_ATTR_CH3_CAMERA_FILE};

bool namesCameraFile(u32 attribute)
{
    return std::ranges::count(ChannelCameraFileIds, attribute) != 0;
}

std::string cameraFileOfChannel(const GrabixAcqUnit& unit, u32 channel, Status& status)
{
    if (channel >= std::size(ChannelCameraFileIds)) status.fail(GRABIX_ERROR_INVALID_CHANNEL);
    return status.ok() ? unit.getAttributeString(ChannelCameraFileIds[channel], status) : std::string();
}

std::string cameraFileOfChannel(const GrabixAcqUnit& unit, Status& status)
{
    return cameraFileOfChannel(unit, unit.getAttributeU32(IMG_ATTR_CHANNEL, status), status);
}

void CameraFile::load(FilePart, Status& status)
{
    status.fail(GRABIX_ERROR_CANNOT_PERFORM);
}
void CameraFile::addInterface(Status& status)
{
    status.fail(GRABIX_ERROR_CANNOT_PERFORM);
}
void CameraFile::removeInterface(Status& status)
{
    status.fail(GRABIX_ERROR_CANNOT_PERFORM);
}

bool hasOldStyleFiles(const GrabixAcqUnit& unit)
{
    return !!unit.board().tryAttribute<Bool32>(IMG_ATTR_OLDSTYLE_INTERFACE_FILE);
}

std::unique_ptr<CameraFile> openCameraFile(GrabixAcqUnit& unit, const std::string& name)
{
    if (hasOldStyleFiles(unit)) return std::make_unique<OldStyleCameraFile>(unit, pathOfCameraFile(name));
    return std::make_unique<NewStyleCameraFile>(unit, pathOfCameraFile(name));
}

void loadCameraConfig(GrabixAcqUnit& unit, const std::string& name, Status& status)
{
    const auto file = openCameraFile(unit, name);
    file->open(FilePart::whole, status);
    if (status.ok()) file->applyToAcqUnit(status);
}

void storeCameraConfig(GrabixAcqUnit& unit, const std::string& name, Status& status)
{
    if (status.failed()) return;
    auto file = openCameraFile(unit, name);
    Status opening;
    file->open(FilePart::whole, opening);
    const bool isUnread = opening.code() == GRABIX_ERROR_FILE_NOT_FOUND && mayExist(file->fileName());
    if (isUnread || opening.code() == GRABIX_ERROR_OUT_OF_MEMORY) return status.merge(opening); // it may be sound
    if (opening.failed()) {
        file = openCameraFile(unit, file->fileName()); // not by its name, which might lead to a file this time
        file->beginAnew(opening.code(), status);
    }
    file->captureFromAcqUnit(status);
    file->save(status);
}

void addInterfaceToCameraFile(GrabixAcqUnit& unit, const std::string& name, Status& status)
{
    const auto file = openCameraFile(unit, name);
    file->load(FilePart::whole, status);
    file->addInterface(status);
    file->captureFromAcqUnit(status);
    file->save(status);
}

void removeInterfaceFromCameraFile(GrabixAcqUnit& unit, const std::string& name, Status& status)
{
    const auto file = openCameraFile(unit, name);
    file->open(FilePart::whole, status);
    file->removeInterface(status);
    file->save(status);
}

bool isInterfaceSupportedByCameraFile(GrabixAcqUnit& unit, const std::string& name, FilePart part)
{
    Status status;
    openCameraFile(unit, name)->open(part, status);
    return status.ok();
}

void getCameraFileErrorText(GrabixAcqUnit& unit, const std::string& name, Status& status)
{
    openCameraFile(unit, name)->open(FilePart::whole, status);
    status.fail(GRABIX_ERROR_CANNOT_PERFORM);
}

CameraNames getManufacturerAndModel(GrabixAcqUnit& unit, const std::string& name, Status& status)
{
    const auto file = openCameraFile(unit, name);
    file->open(FilePart::header, status);
    return file->getNames();
}

void setManufacturerAndModel(GrabixAcqUnit& unit, const std::string& name, const CameraNames& names, Status& status)
{
    const auto file = openCameraFile(unit, name);
    file->open(FilePart::whole, status);
    file->captureFromAcqUnit(status); // first, for it brings the unit's names
    file->setNames(names);
    file->save(status);
}

CameraHeaderInfo getCameraHeaderInfo(GrabixAcqUnit& unit, const std::string& name, OlderFile older, Status& status)
{
    const auto header = openCameraFile(unit, name);
    header->open(FilePart::header, status);
    CameraHeaderInfo info{header->isInterfaceSupported(), header->getNames()};
    if (older == OlderFile::leave || header->isCurrentVersion()) return info;

    const auto upgraded = openCameraFile(unit, name);
    Status reconciling;
    upgraded->open(FilePart::whole, reconciling);
    upgraded->save(reconciling);
    info.supported = upgraded->isInterfaceSupported();
    if (status.code() == GRABIX_ERROR_CAMERA_FILE_WRONG_INTERFACE) status.replace(reconciling.code());
    return info;
}
