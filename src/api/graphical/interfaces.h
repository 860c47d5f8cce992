// What the exports for graphical programs share. The caller holds the unit's board.
#pragma once

#include "device/unit/acq_unit.h"
#include "runtime/image_objects.h"

// The run time calls it when the program that has this interface or session is aborted. No board may be held.
i32 onProgramAbortThunk(u64 id);

// Holds a buffer for the environment, and gives the image that was placed in its element, if any. After an error
// nothing is held.
ImageRef examineForEnvironment(GrabixAcqUnit& unit, u32 number, u32 overwriteMode, GrabixAcqUnit::CopiedBuffer& found,
                               Status& status);
void releaseForEnvironment(GrabixAcqUnit& unit, Status& status); // if one is held
