// Converts the content of a camera file to text.
#pragma once

#include "camerafile/description/document.h"

namespace camerafile {

// Fails if the parser would reject the text, so that a valid file is never replaced by an invalid one. The error is
// GRABIX_ERROR_CAMERA_FILE_WRONG_INTERFACE if the key of a section or an interface action can't be written. For other
// mistakes, such as three taps or an unknown baud rate, it is GRABIX_ERROR_CAMERA_FILE_CORRUPT.
std::string writeCameraFile(const CameraFileDocument& document, Status& status);

} // namespace camerafile
