// The action that programs the pattern generator (PG) of a unit, and the expressions from which it calculates the
// waveforms.
#pragma once

#include <array>
#include <optional>
#include <string>
#include <vector>

#include "camerafile/description/actions.h"
#include "camerafile/description/variant.h"

namespace camerafile {

// The values of GRABIX_PG_PLUS and the constants after it.
enum class PGOperator : u32 { plus = 0, minus = 1, multiplies = 2, divides = 3 };

// A term of an expression: an operator and its right operand. Tools get the index of the operand's type as its kind, so
// the order must be that of GRABIX_PG_OPERAND_NUMBER and GRABIX_PG_OPERAND_NAME.
struct PGTerm {
    PGOperator op = PGOperator::plus;
    Variant<u32, std::string> operand; // a number, or the name of a numeric attribute, whose raw value is used

    u32 getValue(const CameraAttributeTree& attributes, Status& status) const;
};

// An expression for the number of ticks until the level of a line changes again.
struct PGDurationExpression : IdentifiedObject<ObjectKind::expression> {
    std::vector<PGTerm> terms;

    // Calculates from left to right, beginning with 0, with 32-bit numbers that wrap around.
    u32 evaluate(const CameraAttributeTree& attributes, Status& status) const;
};

// The settings for an output line. The states are values of PatternLineState. A line without an initial state gets no
// waveform.
struct PGActionLine {
    std::optional<u32> initialState;
    std::optional<u32> idleState;
    std::vector<PGDurationExpression> expressions;

    u32 getInitialState() const; // lineLow if it isn't set
    u32 getIdleState() const;    // lineUndriven if it isn't set
};

// If a member has no value, the action doesn't change the corresponding setting of the unit.
class CameraActionPG : public IdentifiedObject<ObjectKind::pgAction> {
public:
    static constexpr u32 lineCount = 8;

    // The action sets these three only when it runs for the first time, so that the application can change them
    // afterwards.
    std::optional<u32> mode;
    std::optional<u32> gate;
    std::optional<u32> gatePolarity;

    std::optional<u32> source;
    std::optional<bool> captureFollowsPG;
    std::optional<u32> pulseMode;
    u32 minWaveformTicks = 0; // only used if minWaveformTicksSet is true, but tools can always read it
    bool minWaveformTicksSet = false;
    std::array<PGActionLine, lineCount> lines;

    std::vector<u32> getCtrlLinesInAction() const; // the numbers of the lines with an initial state

    bool hasRun() const { return programmedOnce_.value; }
    void reset() { programmedOnce_.value = false; } // the next run counts as the first again
    void runAtInitialize(const ActionContext& context, Status& status);

private:
    // A flag that isn't copied, because a copy of the action hasn't run yet.
    struct FalseInCopies {
        bool value = false;

        FalseInCopies() = default;
        FalseInCopies(const FalseInCopies&) {}
        FalseInCopies(FalseInCopies&&) = default;
        FalseInCopies& operator=(const FalseInCopies&) { return *this = FalseInCopies(); }
        FalseInCopies& operator=(FalseInCopies&&) = default;
    };

    FalseInCopies programmedOnce_;
};

} // namespace camerafile
