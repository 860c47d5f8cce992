// Cuts the region of interest out of the image on boards without the timing chip. This takes only one kernel request.
#pragma once

#include "device/geometry/roi.h"
#include "runtime/kernel_channel.h"

class ControlFPGABasedROI final : public ROI {
public:
    explicit ControlFPGABasedROI(u32 device) : device_(device) {}
    void configure(const Rect& window, Status&) override { window_ = window; }
    void commit(Status& status) override
    {
        if (status.failed()) return;
        kernelProgramControlFPGAROI(device_, window_.left, window_.width, window_.top, window_.height, status);
    }
    Rect coerce(const Rect& window) const override { return window; }

private:
    const u32 device_;
    Rect window_;
};
