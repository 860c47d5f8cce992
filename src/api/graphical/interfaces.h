// Functions that several files of the Tessel bindings use.
#pragma once

#include "device/unit/acq_unit.h"
#include "runtime/image_objects.h"

// Closes an interface. The run time calls this function when the program that has opened the interface ends or is
// aborted. `id` is the id of the interface or of its session. The thread must not hold a board.
i32 onProgramEnd(u64 id);

// These two functions are examineBuffer() and releaseBuffer() for Tessel programs. The caller must hold the unit's
// board. The registry remembers whether the program has a buffer that it must release.
//
// The first function returns the image object in this element of the buffer list, or nullptr if there is none. After an
// error, the program has no buffer to release.
ImageRef examineForTessel(GrabixAcqUnit& unit, u32 number, u32 overwriteMode, GrabixAcqUnit::CopiedBuffer& found,
                          Status& status);
void releaseForTessel(GrabixAcqUnit& unit, Status& status); // does nothing if there is no buffer to release
