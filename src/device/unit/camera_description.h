// What an acquisition unit wants of the description of its camera. Camera files provide it.
#pragma once

#include "runtime/status.h"

class CameraDescription {
public:
    virtual ~CameraDescription() = default;

    virtual void resetActions(Status& status) = 0;         // the unit opens
    virtual void runInitializeActions(Status& status) = 0; // the camera is initialized
    virtual void runCommitActions(Status& status) = 0;     // commands to the camera, before each acquisition setup
    virtual void runCommitFailedActions() = 0;
};
