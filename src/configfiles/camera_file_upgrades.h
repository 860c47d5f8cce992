// What has changed in new-style camera files from version to version.
#pragma once

#include "camerafile/description/document.h"

// Versions are compared exactly.
inline constexpr double currentCameraFileVersion = 6.64;
inline constexpr double firstVersionWithTaps = 5.0; // the window of an older file may be one that no tap can deliver

// Brings a whole document to the current version, step by step, until one fails. It may gain sections for newer boards.
void upgradeCameraFile(camerafile::CameraFileDocument& document, Status& status);
