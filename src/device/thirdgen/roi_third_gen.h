// Cuts the region of interest out of the image on third-generation boards. This takes only one kernel request.
#pragma once

#include "device/geometry/roi.h"

class GrabixAcqUnit;

// A window in the form that the hardware needs. Each line consists of whole words of 8 bytes, and the bytes outside of
// the window are skipped at both ends.
struct WordWindow {
    u32 top = 0, height = 0;
    u32 firstWord = 0, words = 0;
    u32 skippedLeadingBytes = 0, skippedTrailingBytes = 0;
};
// `zones` is the number of lines that the board receives for each line of the window.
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
