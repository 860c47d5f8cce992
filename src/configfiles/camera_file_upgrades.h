// Upgrades camera files of the new style to the current version.
#pragma once

#include "camerafile/description/document.h"

// The version of the files that the library writes. It can't load files with a higher version.
inline constexpr double currentCameraFileVersion = 6.64;

// In files before this version, the acquisition window may not fit the camera's taps. So the library adjusts it when it
// applies such a file to a unit.
inline constexpr double firstVersionWithTaps = 5.0;

// Upgrades a document step by step, until it has the current version or a step fails. This can add sections for newer
// models. The document must contain the whole file, not only the header.
void upgradeCameraFile(camerafile::CameraFileDocument& document, Status& status);
