// The camera file of all models but three: the language with braces, with a section for each type of board.
#pragma once

#include "camerafile/description/document.h"
#include "configfiles/camera_file.h"
#include "configfiles/camera_file_upgrades.h"

class NewStyleCameraFile final : public CameraFile {
public:
    NewStyleCameraFile(GrabixAcqUnit& unit, CameraText stored)
        : CameraFile(unit, std::move(stored), GRABIX_ERROR_CAMERA_FILE_CORRUPT)
    {
    }

    void load(FilePart part, Status& status) override;
    void open(FilePart part, Status& status) override;
    std::string write(Status& status) override;
    void beginAnew(i32, Status&) override { old_ = OldFile::setAside; }
    void applyToAcqUnit(Status& status) override;
    void captureFromAcqUnit(Status& status) override;
    void addInterface(Status& status) override;
    void removeInterface(Status& status) override;
    bool isInterfaceSupported() const override { return document_.supportsAcqUnit(unit_); }
    bool isCurrentVersion() const override { return document_.version == currentCameraFileVersion; }
    CameraNames getNames() const override { return {document_.manufacturer, document_.model}; }
    void setNames(const CameraNames& names) override;

private:
    camerafile::CameraFileDocument document_{currentCameraFileVersion};
    bool refitsWindow_ = false;
};

struct SyntaxCheck {
    enum Result : i32 { unreadable = -1, good = 0, mistake = 1, tooLong = 2 } result;
    std::string message;
};
SyntaxCheck checkCameraFileSyntax(const std::string& path);
