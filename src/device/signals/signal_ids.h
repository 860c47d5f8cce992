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
    u32 internalSignal = 0; // what the second generation takes for an internal source
};

// Between the callers' GRABIX_SIGNAL_ types and the kinds of lines. What is no line is GRABIX_ERROR_BAD_WAIT_SIGNAL.
u32 toLineKind(u32 type, Status& status);
u32 toSignalType(u32 lineKind, Status& status);

// None for an id that isn't a source. The scaled encoder still has to be made the unit's own.
std::optional<KernelSource> findDriveSource(u32 id);
std::optional<KernelSource> findGateSource(u32 id);
std::optional<KernelSource> findStatusSource(u32 signal); // as the gate of a pulse

// Only lines that a signal can come in on have an id; others are GRABIX_ERROR_BAD_TRIGGER_LINE.
u32 lookupTriggerLineSignal(u32 lineKind, u32 line, Status& status); // the line as a gate
u32 lookupLineDriveSource(u32 lineKind, u32 line, Status& status);   // the line passed on to another

// What requests call lines of a kind; none for lines that no signal comes in on.
std::optional<u32> findSourceKind(u32 lineKind);
