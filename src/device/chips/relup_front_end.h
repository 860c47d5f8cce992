// The analog front end of a `Relup` unit digitizes the voltages between a black and a white level. Earlier boards are
// set by codes: a range, and where in it the two levels lie. A `RelupE` is calibrated and set by the levels themselves.
#pragma once

#include "protocol/records.h"
#include "runtime/status.h"

bool isRelupE(const BoardInfo& board);

struct ReferenceLevels { // in volts
    double white = 0, black = 0;
};

struct ReferenceCodes {
    u32 range = 0, white = 0, black = 0;
};

ReferenceCodes voltageToCode(const ReferenceLevels& levels);
ReferenceLevels codeToVoltage(const ReferenceCodes& codes); // zero for a range above 2

// The range in which a `RelupE` digitizes the levels; unusableRange when they are too close together or too high.
inline constexpr u32 unusableRange = 3;
u32 selectReferenceRange(const ReferenceLevels& levels);

class RelupFrontEnd {
public:
    virtual void setGainCode(u32 code, Status& status) = 0;
    virtual void setReferenceRange(u32 white, u32 black, Status& status) = 0; // codes

    // Calibrated boards: works out the offset, the gain and both references and sends them, in this order. Levels in
    // the unusable range are GRABIX_ERROR_BAD_WHITE_REFERENCE, and nothing is sent.
    virtual void setReferenceLevels(const ReferenceLevels& levels, Status& status) = 0;

protected:
    ~RelupFrontEnd() = default;
};
