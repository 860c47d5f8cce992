// Programs the hardware that cuts the acquired part out of the camera's image. Each kind of hardware has a derived
// class.
#pragma once

#include "protocol/records.h"
#include "runtime/status.h"

class ROI {
public:
    virtual ~ROI() = default;

    // The unit calls these on its way to the states Configured, Committed and Armed, and on the way back. `window` is
    // TapConfiguration::window: the part that the hardware must cut out of the frame of each tap. It isn't the
    // acquisition window that the user has set.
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
