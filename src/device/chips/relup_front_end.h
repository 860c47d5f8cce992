// The analog front end of a `Relup` unit digitizes the voltages between a black and a white level. Earlier boards are
// set by codes: a range, and where in it the two levels lie. A `RelupE` is calibrated and set by the levels themselves.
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

// A level below its range gives a negative code, which as a u32 is beyond all that the front end takes.
ReferenceCodes voltageToCode(const ReferenceLevels& levels);
ReferenceLevels codeToVoltage(const ReferenceCodes& codes); // zero for a range above 2

// The range in which a `RelupE` digitizes the levels; unusableRange when they are too close together or too high.
inline constexpr u32 unusableRange = 3;
u32 selectReferenceRange(const ReferenceLevels& levels);

// As it stands in the memory of a `RelupE`. Until one has been read: the defaults.
struct RelupCalibration {
    struct References {
        u32 white, black;
    };
    std::array<References, 3> references = {{{614, 410}, {552, 471}, {532, 491}}}; // codes, by range
    float offsetCodesPerVolt = 200;
    std::array<float, 3> offsetAdjustments = {10, 10, 10};
    std::array<float, 6> gainPolynomial = {0.733f, 0.00258f, 0.00000575f, 1e-9f, -4.105e-12f, 5e-15f}; // of the code
    std::array<float, 3> referenceVolts = {2.5f, 2.5f, 2.5f};
};
static_assert(sizeof(RelupCalibration) == 19 * 4);

// One word out of its range has all of them replaced by the defaults, in the board's memory.
void repairRelupCalibration(u32 device, Status& status);

struct CalibratedCodes {
    u32 offset = 0, gain = 0;
    RelupCalibration::References references{};
};

// Levels that no codes reach are GRABIX_ERROR_BAD_WHITE_REFERENCE.
CalibratedCodes computeReferenceCodes(const RelupCalibration& calibration, const ReferenceLevels& levels,
                                      Status& status);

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
