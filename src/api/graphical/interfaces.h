// Functions that several files of the Tessel bindings use.
#pragma once

#include "device/unit/acq_unit.h"
#include "runtime/image_objects.h"

// Closes an interface. The run time calls this function when the program that has opened the interface ends or is
// aborted. `id` is the id of the interface or of its session. The thread must not hold a board.
i32 onProgramEnd(u64 id);

// Like GrabixAcqUnit::examineBuffer() and releaseBuffer(), but the registry remembers whether the Tessel program has a
// buffer that it must release. The caller must hold the unit's board.
//
// examineForTessel() returns the image object that the buffer belongs to, or nullptr if there is none. If the call
// fails, the program has no buffer to release.
ImageRef examineForTessel(GrabixAcqUnit& unit, u32 number, u32 overwriteMode, GrabixAcqUnit::CopiedBuffer& found,
                          Status& status);
void releaseForTessel(GrabixAcqUnit& unit, Status& status); // does nothing if there is no buffer to release
