// The kernel driver reports the edges of an external line only while an event slot carries it. The line's first user
// gets it that slot, and the last gives it back.
#pragma once

#include "device/routing/trigger_lines.h"

class TriggerLineReservation {
public:
    explicit TriggerLineReservation(TriggerPinResourceManager& lines) : lines_(lines) {}
    ~TriggerLineReservation();

    void reserveTriggerLine(u32 line, Status& status); // one that fails needs no release
    void releaseTriggerLine(u32 line, Status& status);

private:
    void releaseLineResources(u32 line, Status& status);

    struct Line {
        u32 users = 0;
        ResourceSet resources;
    };
    TriggerPinResourceManager& lines_;
    std::array<Line, 4> reserved_;
};
