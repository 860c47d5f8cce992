// A signal inside a board has three names: the id under which a drive or a gate asks for it, the kind and number of its
// line, and what requests to the kernel driver call it. Here they meet.
#pragma once

#include <optional>

#include "protocol/records.h"
#include "runtime/status.h"

struct KernelSource {
    u32 kind = internalSource;
    u32 index = 0;
    bool inverted = false;
};

// None for an id that isn't a source. The scaled encoder still has to be made the unit's own.
std::optional<KernelSource> findDriveSource(u32 id);
std::optional<KernelSource> findGateSource(u32 id);

// Only lines that a signal can come in on have an id; others are GRABIX_ERROR_BAD_TRIGGER_LINE.
u32 lookupTriggerLineSignal(u32 lineKind, u32 line, Status& status); // the line as a gate
u32 lookupLineDriveSource(u32 lineKind, u32 line, Status& status);   // the line passed on to another

// What requests call lines of a kind; none for lines that no signal comes in on.
std::optional<u32> findSourceKind(u32 lineKind);
