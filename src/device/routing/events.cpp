#include "device/routing/events.h"

#include <algorithm>

#include "device/routing/trigger_lines.h"
#include "runtime/kernel_channel.h"

namespace {

bool isOneOf(u32 number, std::initializer_list<u32> numbers)
{
    return std::ranges::count(numbers, number) != 0;
}

// Returns whether two sources carry the same signal, so that their events can share a slot. Two resources for the same
// Synlink line don't count as the same signal, because each of them leads the signal through an external trigger of its
// own. A shared slot would use only one of these triggers, and lose the signal as soon as this trigger is released.
bool isSameSignal(const ResourceImp& a, const ResourceImp& b)
{
    if (a.getType() != b.getType() || a.getValue() != b.getValue()) return false;
    const auto* line = a.as<TriggerPinResourceImp>();
    return !line || &a == &b ||
           (line->getLineType() == externalLine && b.as<TriggerPinResourceImp>()->getLineType() == externalLine);
}

} // namespace

EventResourceImp::EventResourceImp(EventResourceManager& events, Sharing sharing, ResourceHandle source,
                                   OzuPinHandle pin)
    : ResourceImp(type, events), events_(events), sharing_(sharing), source_(std::move(source)), pin_(std::move(pin))
{
}

bool EventResourceImp::isSecondRange() const
{
    return getValue() >= events_.slots.firstRange;
}

bool EventResourceImp::takesSource(u32 slot) const
{
    const auto [firstRange, secondRange] = events_.slots;
    const bool isFirst = slot < firstRange;
    const u32 source = source_->getValue();
    if (const auto* line = source_->as<TriggerPinResourceImp>())
        return isFirst || (line->getLineType() == externalLine && (slot - firstRange) % 4 == source);
    if (source_->getType() == ResourceType::internalSignal)
        return isFirst ? source < internalSignals : isOneOf(source, {0, 1, 5, 6});
    if (source_->getType() != ResourceType::pin) return false;
    const bool isUpperPin = isOneOf(source, {36, 32, 28, 24}), isLowerPin = isOneOf(source, {20, 16, 12, 8});
    if (isFirst) return isUpperPin || isLowerPin;
    return slot - firstRange < secondRange / 2 ? isUpperPin : isLowerPin;
}

bool EventResourceImp::takesPin(u32 slot) const
{
    const u32 pin = pin_->getValue();
    return isOneOf(pin, {26, 22, 18}) || (slot < events_.slots.firstRange && isOneOf(pin, {14, 10}));
}

std::vector<u32> EventResourceImp::getCandidates() const
{
    std::vector<u32> slots;
    for (u32 slot = events_.slots.firstRange + events_.slots.secondRange; slot-- > 0;)
        if (takesSource(slot) && (!pin_ || takesPin(slot))) slots.push_back(slot);
    return slots;
}

bool EventResourceImp::conflictsWith(const ResourceImp& earlier) const
{
    const EventResourceImp& other = *earlier.as<EventResourceImp>();
    if (getValue() != other.getValue()) return false;
    return sharing_ == exclusive || other.sharing_ == exclusive || !isSameSignal(*source_, *other.source_) ||
           (pin_ && other.pin_ && !isSameSignal(*pin_, *other.pin_));
}

// Describes what the driver must change in the slot when this event is reserved or released. The source changes only
// for the first and last event in the slot, and the pin only for the first and last one with a pin.
EventRecord EventResourceImp::describeChange() const
{
    const auto usesSlot = [this](const EventResourceImp& other) {
        return other.isReserved() && other.getValue() == getValue();
    };
    const auto usesPin = [&](const EventResourceImp& other) { return usesSlot(other) && other.pin_; };
    return {.slot = getValue(),
            .secondRange = isSecondRange(),
            .updatesSource = events_.count<EventResourceImp>(usesSlot) == 0,
            .updatesPin = pin_ && events_.count<EventResourceImp>(usesPin) == 0};
}

void EventResourceImp::reserve(Status& status)
{
    EventRecord record = describeChange();
    if (const auto* line = source_->as<TriggerPinResourceImp>()) {
        record.sourceKind = line->getLineType() == externalLine ? EventRecord::externalLine : EventRecord::ozuExtTrig;
        record.sourceValue = line->getPhysicalLine();
    } else {
        record.sourceKind = source_->getType() == ResourceType::pin ? EventRecord::ozuPin : EventRecord::internalSignal;
        record.sourceValue = source_->getValue();
    }
    record.hasPin = pin_ != nullptr;
    record.pin = pin_ ? pin_->getValue() : 0;
    if (record.updatesSource || record.updatesPin) kernelEventResource(device(), &record, status);
}

void EventResourceImp::unreserve(Status& status)
{
    const EventRecord record = describeChange();
    if (record.updatesSource || record.updatesPin) kernelEventResource(device(), &record, status);
}

EventHandle EventResourceManager::createSharedEvent(ResourceHandle source, OzuPinHandle toPin)
{
    return create<EventResourceImp>(*this, EventResourceImp::shared, std::move(source), std::move(toPin));
}

EventHandle EventResourceManager::createExclusiveEvent(ResourceHandle source)
{
    return create<EventResourceImp>(*this, EventResourceImp::exclusive, std::move(source), nullptr);
}

ResourceHandle createSignal(u32 internalSignal)
{
    return std::make_shared<FixedResourceImp>(ResourceType::internalSignal, internalSignal);
}
