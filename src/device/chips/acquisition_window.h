// How a second-generation board lays the lines of its taps into its own memory, and how much of that memory an
// acquisition may use. `Relup` has none.
#pragma once

#include "protocol/front_end_records.h"
#include "protocol/records.h"
#include "runtime/status.h"

// What the block depends on beside the taps.
struct SecondGenAcqWindow {
    u32 memorySize = 0;           // bytes
    u32 onboardFrames = 0;        // 0: the list doesn't fit, and frames only pass through
    bool usesWholeMemory = false; // frames that stay on the board, of a list that ends
    bool swapColumns = false;
    bool swapRGB = false;
};

// A line that is too long for the board's counters and can't be cut into equal pieces is GRABIX_ERROR_ROI_TOO_LARGE.
void checkLineGeometry(const TapConfiguration& taps, Status& status);

AcquisitionWindowBlock fillAcquisitionWindowBlock(const SecondGenAcqWindow& window, const TapConfiguration& taps,
                                                  Status& status);
