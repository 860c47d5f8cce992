// The buffers that a unit keeps from one snap or grab to the next. Two of its attributes name each.
#pragma once

#include <memory>

#include "runtime/status.h"

class GrabixAcqUnit;

enum class KeptBuffer { snap, grab };

// The attributes of a unit name the buffer from now on, so they must forget it when it goes.
void noteKeptBuffer(u64 address);

// The kept buffer, replaced when it is too small. Its memory stays as long as the result lives.
std::shared_ptr<void> ensureSnapGrabBuffer(u32 size, KeptBuffer which, GrabixAcqUnit& unit, Status& status);
