// What an acquisition unit wants of the description of its camera. Camera files provide it.
#pragma once

#include "runtime/status.h"

class GrabixAcqUnit;

// An action may give the unit another description: the caller keeps this one alive until it returns.
class CameraDescription {
public:
    virtual ~CameraDescription() = default;

    virtual void resetActions() = 0;                                            // the unit opens
    virtual void runInitializeActions(GrabixAcqUnit& unit, Status& status) = 0; // the camera is initialized
    virtual void runCommitActions(GrabixAcqUnit& unit, Status& status) = 0;     // before each acquisition setup
};
