// Prints a camera file.
#pragma once

#include "camerafile/description/document.h"

namespace camerafile {

// A text that the parser would refuse must not take a file's place, so it comes with an error:
// GRABIX_ERROR_CAMERA_FILE_WRONG_INTERFACE for a key that can't be written, else GRABIX_ERROR_CAMERA_FILE_CORRUPT, as
// for three taps or an unknown baud rate.
std::string writeCameraFile(const CameraFileDocument& document, Status& status);

} // namespace camerafile
