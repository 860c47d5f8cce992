// The camera file of Tavik, Relup and Gorup: one set of keys for all three, and a mask that says which of them it
// serves.
#pragma once

#include <vector>

#include "camerafile/description/attribute_binder.h"
#include "configfiles/camera_file.h"
#include "configfiles/ini_file.h"

class OldStyleCameraFile final : public CameraFile {
public:
    OldStyleCameraFile(GrabixAcqUnit& unit, CameraText stored)
        : CameraFile(unit, std::move(stored), GRABIX_ERROR_FILE_NOT_FOUND)
    {
    }

    void open(FilePart part, Status& status) override; // always the whole
    std::string write(Status& status) override;
    void beginAnew(i32 openError, Status& status) override;
    void applyToAcqUnit(Status& status) override;
    void captureFromAcqUnit(Status& status) override;
    bool isInterfaceSupported() const override;
    bool isCurrentVersion() const override;
    CameraNames getNames() const override; // it has no manufacturer
    void setNames(const CameraNames& names) override;

private:
    void upgrade(Status& status);
    void upgradeTo10(Status& status);
    void fitWindow(Status& status);
    void bindKeys(Status& status);
    void applyVideoStandard(Status& status);
    u32 interfaceTypeEx() const;

    IniFile ini_;                                      // with the keys that the table doesn't know
    std::vector<camerafile::AttributeBinder> binders_; // as the table has them; none until the file meets its unit
    std::optional<Rect> window_;                       // of an older file, which has yet to be fitted to the unit
};
