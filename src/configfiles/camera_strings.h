// A camera's configuration as a text: what a camera file of the board's style would hold. The caller holds the board.
#pragma once

#include <string>
#include <string_view>

#include "runtime/status.h"

class GrabixAcqUnit;

// In any state. The unit goes back to it with its buffer list, but from Stopped to CameraInitialized.
void loadCameraConfigFromString(GrabixAcqUnit& unit, std::string_view text, Status& status);

// Empty after an error.
std::string storeCameraConfigToString(GrabixAcqUnit& unit, Status& status);

// The same in a buffer of the library's, which the application disposes of. None after an error.
char* storeCameraConfigToBuffer(GrabixAcqUnit& unit, Status& status);
