// Cuts the region of interest out of the image with two counters of the timing chip: one selects the pixels of each
// line, and the other selects the lines.
#pragma once

#include <memory>

#include "device/geometry/roi.h"

class GrabixAcqUnitSecondGen;

// Returns an object for line-scan or for area-scan cameras, depending on IMG_ATTR_LINESCAN. Returns nullptr after an
// error.
std::unique_ptr<ROI> makeOzuBasedROI(GrabixAcqUnitSecondGen& unit, Status& status);
