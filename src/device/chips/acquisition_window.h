// Computes how a second-generation board stores the lines of its taps in its own memory, and how much of this memory an
// acquisition can use. `Relup` has no such memory.
#pragma once

#include "protocol/front_end_records.h"
#include "protocol/records.h"
#include "runtime/status.h"

// The settings that an AcquisitionWindowBlock depends on, besides the taps.
struct SecondGenAcqWindow {
    u32 memorySize = 0; // bytes
    // How many images the memory holds at the same time. 0 if those of the buffer list don't all fit, so that they only
    // pass through the memory.
    u32 onboardFrames = 0;
    bool usesWholeMemory = false; // if the images stay on the board, and the list has no loop
    bool swapColumns = false;
    bool swapRGB = false;
};

// Fails with GRABIX_ERROR_ROI_TOO_LARGE if a line is too long for the board's counters, and can't be split into equal
// pieces.
void checkLineGeometry(const TapConfiguration& taps, Status& status);

AcquisitionWindowBlock fillAcquisitionWindowBlock(const SecondGenAcqWindow& window, const TapConfiguration& taps,
                                                  Status& status);
