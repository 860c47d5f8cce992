// The pattern generator of a unit drives up to eight output lines with a repeating waveform, as the unit's attributes
// ask. The first four are the camera's control lines.
#pragma once

#include <array>
#include <map>

#include "runtime/status.h"

class AttributeOwner;

// Values of its attributes.
enum PatternMode : u32 { singlePattern = 1, continuousPattern = 3 };
enum PatternLineState : u32 { lineHigh = 2, lineLow = 3, lineUndriven = 4 };

inline constexpr u32 controlLines = 4;

// As the type of a control line's source: what the generator puts out on that line.
inline constexpr u32 defaultControlSource = 0xFFFFFFFF;

// On an area-scan camera the acquisition can follow the pattern generator, which then starts with the trigger.
bool captureFollowsPatternGenerator(const AttributeOwner& unit);

// The lines that change, a bit each, by the ticks since the start.
using PGTransitions = std::map<u32, u32>;

// What all generations read from the attributes when the camera is initialized.
class PGLineList {
protected:
    explicit PGLineList(const AttributeOwner& attributes) : attributes_(attributes) {}

    void readLines(Status& status);
    u32 initialStateMask() const;
    u32 idleStateMask() const;

    // A control line that follows another signal than the pattern generator.
    bool hasOwnSource(u32 line, Status& status) const;

    std::array<u32, 8> initialStates_{}, idleStates_{};
    PGTransitions transitions_;

private:
    u32 lineState(u32 line, u32 firstAttribute, Status& status) const;
    void addTransitions(u32 line, Status& status);

    const AttributeOwner& attributes_;
};
