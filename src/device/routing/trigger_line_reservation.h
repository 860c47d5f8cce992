// The kernel driver reports the edges of an external line only while an event slot carries the line's signal. The first
// user of a line reserves this slot, and the last one releases it.
#pragma once

#include "device/routing/trigger_lines.h"

class TriggerLineReservation {
public:
    explicit TriggerLineReservation(TriggerPinResourceManager& lines) : lines_(lines) {}
    ~TriggerLineReservation();

    void reserveTriggerLine(u32 line, Status& status); // after an error, no release is needed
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
