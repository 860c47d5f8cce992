// The external lines and Synlink lines of a second-generation board. Triggers, drives, pulses and events use them. Each
// user of a line has a resource of its own. Allocating it also allocates the event slots and the parts of the timing
// chip through which the signal passes.
#pragma once

#include "device/routing/events.h"
#include "protocol/records.h"

class TriggerPinResourceManager;

class TriggerPinResourceImp : public ResourceImp {
public:
    static constexpr ResourceType type = ResourceType::triggerPin;

    LineKind getLineType() const { return lineType_; }

    // Returns the number by which event slots and acquisition triggers select the line. For an external line, this is
    // its own number. For a Synlink line, it is the number of the external trigger through which the timing chip passes
    // on the line's signal. The resource must be allocated.
    virtual u32 getPhysicalLine() const = 0;

    // All users of an external line must want the same polarity, except those that call setAnyPolarity(). The default
    // is active high.
    bool isHigh() const { return high_; }
    void setPolarity(bool high) { high_ = high; }
    void setAnyPolarity() { anyPolarity_ = true; }

    // Takes effect immediately if the line is reserved. After an error, the polarity is unchanged. A Synlink line can
    // be inverted only while it is reserved and outputs a constant level.
    virtual void invertPolarity(Status& status) = 0;

    // The source can be a counter, a trigger line or an internal signal. Fails with GRABIX_ERROR_INVALID_RESOURCE for
    // anything else. Only one user of a line can drive it.
    void setDriveSource(ResourceHandle source, Status& status);
    bool hasDriveSource() const { return driveSource_ != nullptr; }

protected:
    TriggerPinResourceImp(TriggerPinResourceManager& lines, LineKind lineType, u32 line);

    TriggerPinResourceManager& lines_;
    const u32 line_;
    bool high_ = true;
    ResourceHandle driveSource_;

private:
    std::vector<u32> getCandidates() const final;
    bool conflictsWith(const ResourceImp& earlier) const final;

    const LineKind lineType_;
    bool anyPolarity_ = false;
};
using TriggerPinHandle = std::shared_ptr<TriggerPinResourceImp>;

class TriggerPinResourceManager : public ResourceManager {
public:
    struct LineCounts {
        u32 external, synlink;
    };
    TriggerPinResourceManager(OzuResourceManager& chip, EventResourceManager& events, LineCounts counts)
        : ResourceManager(chip.device()), chip(chip), events(events), counts_(counts)
    {
    }

    // Fails with GRABIX_ERROR_BAD_TRIGGER_LINE if the board doesn't have the line. Even then, it returns a resource, so
    // that the caller can go on and check the status later. This resource can't be allocated.
    TriggerPinHandle createByLineId(u32 lineType, u32 line, Status& status);

    bool hasLine(u32 lineType, u32 line) const;
    u32 countOpenOfType(LineKind lineType) const;

    OzuResourceManager& chip;
    EventResourceManager& events;

private:
    const LineCounts counts_;
};
