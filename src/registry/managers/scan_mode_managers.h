// How the camera scans its image: in two interlaced fields or all lines in turn, or as an endless series of lines,
// where the height of an image may be decided by a trigger while it is acquired ("variable height").
#pragma once

#include "device/chips/pixel_clock_pll.h"
#include "registry/managers/unit_manager.h"

// What an image is when the video is interlaced.
enum FrameFieldMode : u32 { fieldMode = 0, frameMode = 1 };

struct Interlaced : Simple<Bool32> {
    using Simple::Simple;
    Bool32 getValue(AttributeOwner& owner, bool, Status& status) const;
};

struct AcquireField : Simple<u32> {
    using Simple::Simple;
    u32 getValue(AttributeOwner& owner, bool, Status& status) const;
    void prepareForAcquisition(AttributeOwner& owner, Status& status) const;
};

struct FrameFieldInternal : Simple<u32> {
    using Simple::Simple;
    u32 getValue(AttributeOwner& owner, bool, Status& status) const;
    void prepareForAcquisition(AttributeOwner&, Status& status) const;
};

// A change of the mode also gives the acquisition window the height that goes with it.
struct FrameFieldUserOnly : ManagerDefaults<u32> {
    u32 getValue(AttributeOwner& owner, bool, Status& status) const;
    void setValue(AttributeOwner& owner, const u32& mode, bool, Status& status);
};

// The unit cuts regions out of lines in another way than out of images, so a change renews its ROI object.
struct Linescan : Simple<Bool32> {
    using Simple::Simple;
    using Owner = GrabixAcqUnit;
    void setValue(GrabixAcqUnit& unit, const Bool32& value, bool running, Status& status);
};

// Keeps the hardware's vertical region open from one image to the next. Only an acquisition of lines that loops into
// system memory without waiting for triggers can do with that; for all others it reads as false.
struct LinescanHoldVROIHigh : Simple<Bool32> {
    using Simple::Simple;
    using Owner = GrabixAcqUnit;
    Bool32 getValue(GrabixAcqUnit& unit, bool, Status& status) const;
};

// Validators of the switches for variable height. Off is always valid.
struct VHAModeAllowedSecondGen {
    using Owner = GrabixAcqUnit;
    void check(Owner& unit, const Bool32& value, Status& status) const;
};
struct VHAModeAllowedThirdGen {
    using Owner = GrabixAcqUnit;
    void check(Owner& unit, const Bool32& value, Status& status) const;
};
struct VHAOptimizationAllowed {
    using Owner = AttributeOwner;
    void check(Owner& owner, const Bool32& value, Status& status) const;
};
