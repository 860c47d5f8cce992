// The analog front end of a `Relup` unit digitizes the voltages between a black level and a white level. A `RelupE` is
// a later, calibrated version, whose levels are set in volts. On the other `Relup` boards, the levels are set by codes,
// which consist of a range and the positions of both levels in this range.
#pragma once

#include <array>

#include "protocol/records.h"
#include "runtime/status.h"

bool isRelupE(const BoardInfo& board);

struct ReferenceLevels { // in volts
    double white = 0, black = 0;
};

struct ReferenceCodes {
    u32 range = 0, white = 0, black = 0;
};

// If a level is below the range, its code is negative. Stored as a u32, this is higher than any valid code.
ReferenceCodes voltageToCode(const ReferenceLevels& levels);
ReferenceLevels codeToVoltage(const ReferenceCodes& codes); // returns zeros if the range is above 2

// Returns the range in which a `RelupE` digitizes the levels, or unusableRange if they are too close together or the
// black level is too high.
inline constexpr u32 unusableRange = 3;
u32 selectReferenceRange(const ReferenceLevels& levels);

// The calibration in the memory of a `RelupE`. The initial values are the defaults.
struct RelupCalibration {
    struct References {
        u32 white, black;
    };
    std::array<References, 3> references = {{{614, 410}, {552, 471}, {532, 491}}}; // codes for each range
    float offsetCodesPerVolt = 200;
    std::array<float, 3> offsetAdjustments = {10, 10, 10};
    std::array<float, 6> gainPolynomial = {0.733f, 0.00258f,    0.00000575f,
                                           1e-9f,  -4.105e-12f, 5e-15f}; // gain for a code
    std::array<float, 3> referenceVolts = {2.5f, 2.5f, 2.5f};
};
static_assert(sizeof(RelupCalibration) == 19 * 4);

// Writes the defaults to the board's memory if any value there is out of range.
void repairRelupCalibration(u32 device, Status& status);

struct CalibratedCodes {
    u32 offset = 0, gain = 0;
    RelupCalibration::References references{};
};

// Fails with GRABIX_ERROR_BAD_WHITE_REFERENCE if no codes produce these levels.
CalibratedCodes computeReferenceCodes(const RelupCalibration& calibration, const ReferenceLevels& levels,
                                      Status& status);

class RelupFrontEnd {
public:
    virtual void setGainCode(u32 code, Status& status) = 0;
    virtual void setReferenceRange(u32 white, u32 black, Status& status) = 0; // codes

    // Only for calibrated boards. Computes and sends the offset, the gain and both references, in this order. If the
    // levels are unusable, fails with GRABIX_ERROR_BAD_WHITE_REFERENCE, and sends nothing.
    virtual void setReferenceLevels(const ReferenceLevels& levels, Status& status) = 0;

protected:
    ~RelupFrontEnd() = default;
};
