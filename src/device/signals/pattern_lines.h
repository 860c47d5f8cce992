// The pattern generator (PG) of a unit outputs a waveform on each of up to eight lines, either continuously or once for
// each gate signal. The first four lines are the camera's control lines.
#pragma once

#include <array>
#include <map>

#include "runtime/status.h"

class AttributeOwner;

// Values of the attributes for the pattern generator's mode, and for the initial and idle states of its lines.
enum PatternMode : u32 { repeatingPattern = 1, patternPerGateSignal = 3 };
enum PatternLineState : u32 { lineHigh = 2, lineLow = 3, lineUndriven = 4 };

inline constexpr u32 controlLines = 4;

// If IMG_ATTR_CAMERA_CTRL_0_SOURCE_TYPE has this value, control line 0 follows the pattern generator. Each control line
// has such an attribute.
inline constexpr u32 defaultControlSource = 0xFFFFFFFF;

// Returns whether IMG_ATTR_CAPTURE_FOLLOWS_PG is set for an area-scan camera. If so, the trigger of the acquisition
// starts the pattern generator, which then determines when images are acquired.
bool captureFollowsPatternGenerator(const AttributeOwner& unit);

// The changes in all waveforms. The key is a time in ticks since the start, and the value a mask of the lines whose
// level changes then.
using PGTransitions = std::map<u32, u32>;

// In spite of its name, this isn't a list of lines, but what the pattern generators of both generations have in common.
// It keeps the waveforms and the levels of the lines, which the derived class reads from the attributes when the camera
// is initialized.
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
