// Which memory of the process can be written, as the system's own map says. Looks without touching any of it.
#pragma once

#include <vector>

#include "platform/types.h"

class MemoryMap {
public:
    MemoryMap(); // one look; ask it for all ranges of one operation
    bool isWritable(u64 address, u64 size) const;

private:
    struct Range {
        u64 begin, end;
    };
    std::vector<Range> writable_; // in order, neighbours joined
};
