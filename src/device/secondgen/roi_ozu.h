// The timing chip cuts a window with two counters: one lets the pixels of each line through, the other the lines.
#pragma once

#include <memory>

#include "device/geometry/roi.h"

class GrabixAcqUnitSecondGen;

// For line scan or area scan, as the unit is set now. None after an error.
std::unique_ptr<ROI> makeOzuBasedROI(GrabixAcqUnitSecondGen& unit, Status& status);
