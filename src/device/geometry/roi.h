// Cuts the acquired window out of the camera's image in hardware. There is one kind for each way of doing that.
#pragma once

#include "protocol/records.h"
#include "runtime/status.h"

class ROI {
public:
    virtual ~ROI() = default;

    // One for each step of the unit. The window is that of the unit's tap configuration.
    virtual void configure(const Rect& window, Status& status) = 0;
    virtual void commit(Status& status) = 0;
    virtual void arm(Status&) {}
    virtual void disarm(Status&) {}
    virtual void uncommit(Status&) {}
    virtual void unconfigure(Status&) {}
    virtual void fillAcquisitionSetup(AcquisitionSetupRecord&, Status&) {}

    // The nearest window that the hardware can cut.
    virtual Rect coerce(const Rect& window) const = 0;
};
