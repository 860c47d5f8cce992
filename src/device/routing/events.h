// An event slot carries a signal across a second-generation board: to an interrupt, to a trigger line, or to a pin of
// the timing chip. The slots of the first range accept nearly any source, and those of the second range only a few.
#pragma once

#include "device/routing/ozu.h"

class EventResourceManager;

class EventResourceImp final : public ResourceImp {
public:
    static constexpr ResourceType type = ResourceType::event;
    enum Sharing { shared, exclusive };
    EventResourceImp(EventResourceManager& events, Sharing sharing, ResourceHandle source, OzuPinHandle pin);

    bool isSecondRange() const;

private:
    std::vector<u32> getCandidates() const override;
    bool conflictsWith(const ResourceImp& earlier) const override;
    void reserve(Status& status) override;
    void unreserve(Status& status) override;
    bool takesSource(u32 slot) const;
    bool takesPin(u32 slot) const;
    EventRecord describeChange() const;

    const EventResourceManager& events_;
    const Sharing sharing_;
    const ResourceHandle source_;
    const OzuPinHandle pin_;
};
using EventHandle = std::shared_ptr<EventResourceImp>;

class EventResourceManager : public ResourceManager {
public:
    struct Slots {
        u32 firstRange, secondRange;
    };
    EventResourceManager(u32 device, Slots slots) : ResourceManager(device), slots(slots) {}

    // The source must be a trigger line, an internal signal or a pin. Otherwise, allocating the event fails. Shared
    // events with the same source can use the same slot, unless they need different pins. Two resources for the same
    // Synlink line count as different sources.
    EventHandle createSharedEvent(ResourceHandle source, OzuPinHandle toPin = {});
    EventHandle createExclusiveEvent(ResourceHandle source);

    const Slots slots;
};

ResourceHandle createSignal(u32 internalSignal);
