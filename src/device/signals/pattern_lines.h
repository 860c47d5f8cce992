// The pattern generator of a unit drives up to eight output lines with a repeating waveform, which is described by
// attributes of the unit. The first four lines are the camera's control lines.
#pragma once

#include <array>
#include <map>

#include "runtime/status.h"

class AttributeOwner;

// Values of the attributes for the pattern generator's mode, and for the initial and idle states of its lines.
enum PatternMode : u32 { repeatingPattern = 1, patternPerGateSignal = 3 };
enum PatternLineState : u32 { lineHigh = 2, lineLow = 3, lineUndriven = 4 };

inline constexpr u32 controlLines = 4;

// A value of IMG_ATTR_CAMERA_CTRL_0_SOURCE_TYPE and of the same attribute of the other control lines: the line follows
// the pattern generator.
inline constexpr u32 defaultControlSource = 0xFFFFFFFF;

// Returns whether the acquisition follows the pattern generator, which is possible only with area-scan cameras. The
// triggers of the acquisition then start the pattern generator.
bool captureFollowsPatternGenerator(const AttributeOwner& unit);

// The lines that change at a certain time, as a mask with a bit for each line. The key is the time in ticks since the
// start of the waveform.
using PGTransitions = std::map<u32, u32>;

// Reads the attributes of the lines when the camera is initialized. This is the part that both generations have in
// common.
class PGLineList {
protected:
    explicit PGLineList(const AttributeOwner& attributes) : attributes_(attributes) {}

    void readLines(Status& status);
    u32 initialStateMask() const;
    u32 idleStateMask() const;

    // Returns whether the line is a control line that follows another signal than the pattern generator.
    bool followsOtherSignal(u32 line, Status& status) const;

    std::array<u32, 8> initialStates_{}, idleStates_{};
    PGTransitions transitions_;

private:
    u32 lineState(u32 line, u32 firstAttribute, Status& status) const;
    void addTransitions(u32 line, Status& status);

    const AttributeOwner& attributes_;
};
