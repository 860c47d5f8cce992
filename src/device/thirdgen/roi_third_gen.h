// The third generation cuts its window with one request to the kernel driver.
#pragma once

#include "device/geometry/roi.h"

class GrabixAcqUnit;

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
    explicit ThirdGenBasedROI(GrabixAcqUnit& unit) : unit_(unit) {}
    void configure(const Rect& window, Status& status) override;
    void commit(Status& status) override;
    Rect coerce(const Rect& window) const override;

private:
    WordWindow computeWordWindow(const Rect& window, Status& status) const;

    GrabixAcqUnit& unit_;
    Rect window_;
};
