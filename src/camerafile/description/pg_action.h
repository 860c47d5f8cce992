// The action that programs a unit's pattern generator, and the expressions from which it works out the waveforms.
#pragma once

#include <array>
#include <optional>
#include <string>
#include <vector>

#include "camerafile/description/actions.h"
#include "camerafile/description/variant.h"

namespace camerafile {

enum class PGOperator : u32 { plus = 0, minus = 1, multiplies = 2, divides = 3 };

// One term of an expression.
struct PGExpression {
    PGOperator op = PGOperator::plus;
    Variant<u32, std::string> operand; // a number, or the name of a numeric attribute for its raw value

    u32 getValue(const CameraAttributeTree& attributes, Status& status) const;
};

// The ticks until a line's next change of level.
struct PGExpressionList : CameraAttributeTicket<TicketKind::expression> {
    std::vector<PGExpression> terms;

    // From 0 and from left to right, in unsigned numbers of 32 bits that wrap.
    u32 evaluate(const CameraAttributeTree& attributes, Status& status) const;
};

// The states are those of PatternLineState. Only a line with an initial state gets a waveform.
struct PGActionLine {
    std::optional<u32> initialState;
    std::optional<u32> idleState;
    std::vector<PGExpressionList> expressions;

    u32 getInitialState() const; // low unless set
    u32 getIdleState() const;    // undriven unless set
};

// What isn't set stays as the unit has it.
class CameraActionPG : public CameraAttributeTicket<TicketKind::pgAction> {
public:
    static constexpr u32 lineCount = 8;

    // Programmed at the first run only: afterwards they are the application's.
    std::optional<u32> mode;
    std::optional<u32> gate;
    std::optional<u32> gatePolarity;

    std::optional<u32> source;
    std::optional<bool> captureFollowsPG;
    std::optional<u32> pulseMode;
    u32 minWaveformTicks = 0; // can still be read when it is no longer set
    bool minWaveformTicksSet = false;
    std::array<PGActionLine, lineCount> lines;

    std::vector<u32> getCtrlLinesInAction() const; // those with an initial state

    void reset() { programmedOnce_.value = false; }
    void runAtInitialize(const ActionContext& context, Status& status);

private:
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
