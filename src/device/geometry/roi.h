// Cuts the window that is acquired out of the camera's image in hardware. Each kind of hardware has a derived class.
#pragma once

#include "protocol/records.h"
#include "runtime/status.h"

class ROI {
public:
    virtual ~ROI() = default;

    // The functions of the unit with the same names call these. `window` is the window in the unit's tap configuration.
    virtual void configure(const Rect& window, Status& status) = 0;
    virtual void commit(Status& status) = 0;
    virtual void arm(Status&) {}
    virtual void disarm(Status&) {}
    virtual void uncommit(Status&) {}
    virtual void unconfigure(Status&) {}
    virtual void fillAcquisitionSetup(AcquisitionSetupRecord&, Status&) {}

    // Returns the nearest window that the hardware can cut out.
    virtual Rect coerce(const Rect& window) const = 0;
};
