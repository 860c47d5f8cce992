// Cuts the acquired window out of the camera's image in hardware. There is one kind for each way of doing that.
#pragma once

#include "protocol/records.h"
#include "runtime/status.h"

class GrabixAcqUnit;

class ROI {
public:
    explicit ROI(GrabixAcqUnit& unit) : unit_(unit) {}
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

protected:
    GrabixAcqUnit& unit_;
};

// A window as the third generation counts it: whole words of eight bytes, and the bytes to drop at both ends.
struct WordWindow {
    u32 top = 0, height = 0;
    u32 firstWord = 0, words = 0;
    u32 firstLane = 0, trailingLanes = 0;
};
// `zones` is how many lines arrive for each line of the window.
WordWindow computeWordWindow(const Rect& window, u32 bytesPerPixel, u32 zones, Status& status);

class ThirdGenBasedROI : public ROI {
public:
    using ROI::ROI;
    void configure(const Rect& window, Status& status) override;
    void commit(Status& status) override;
    Rect coerce(const Rect& window) const override;

private:
    WordWindow computeWordWindow(const Rect& window, Status& status) const;

    Rect window_;
};
