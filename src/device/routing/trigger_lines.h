// The external and Synlink lines of a second-generation board, as triggers, drives, pulses and events use them. Each
// user has a resource of its own. Opening it allocates the events and the parts of the chip that its signal passes.
#pragma once

#include "device/routing/events.h"
#include "protocol/records.h"

class TriggerPinResourceManager;

class TriggerPinResourceImp : public ResourceImp {
public:
    static constexpr ResourceType type = ResourceType::triggerPin;

    LineKind getLineType() const { return lineType_; }
    virtual u32 getPhysicalLine() const = 0; // where the board's events find it, once it is open

    // The users of an external line must agree in their polarity, which is high unless it is set.
    bool isHigh() const { return high_; }
    void setPolarity(bool high) { high_ = high; }
    void setAnyPolarity() { anyPolarity_ = true; }

    // At once, while it is reserved. An error leaves the polarity. Of Synlink lines only those that put out a level
    // can be inverted.
    virtual void invertPolarity(Status& status) = 0;

    // A counter, a trigger line or an internal signal; anything else is GRABIX_ERROR_INVALID_RESOURCE. A line has one
    // driver at most.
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

    // A line that the board lacks is GRABIX_ERROR_BAD_TRIGGER_LINE. There is a resource all the same, so that its user
    // can go on to the end; it can't be allocated.
    TriggerPinHandle createByLineId(u32 lineType, u32 line, Status& status);

    bool hasLine(u32 lineType, u32 line) const;
    u32 countOpenOfType(LineKind lineType) const;

    OzuResourceManager& chip;
    EventResourceManager& events;

private:
    const LineCounts counts_;
};
