#include "device/routing/ozu.h"

#include <algorithm>
#include <span>

#include "platform/memory_block.h"
#include "runtime/kernel_channel.h"
#include "runtime/steps.h"

namespace {

using Type = ResourceType;

// Counters 4 and 5 have fewer settings than the others. For gate and source, they can use only their own pins. The
// other counters can use any pin that has this role.
constexpr u32 firstSimpleCounter = 4;

// From pin 8 on, the pins form groups of four. Each counter has a group of its own: counter 0 has the highest pins.
enum PinRole : u32 { outputRole = 0, gateRole = 2, sourceRole = 3 };
constexpr u32 pinsOfCounter = 4, firstCounterPin = 8;

constexpr u32 pinOf(u32 counter, PinRole role)
{
    return ozuPins - (counter + 1) * pinsOfCounter + role;
}

constexpr bool hasRole(u32 pin, PinRole role)
{
    return pin >= firstCounterPin && pin % pinsOfCounter == role;
}

// Signals from event slots enter the chip at these pins, so each pin can carry the signal of only one user.
constexpr bool isEventPin(u32 pin)
{
    return hasRole(pin, gateRole) && pin <= 26;
}

std::vector<u32> restricted(std::span<const u32> numbers, std::optional<u32> only)
{
    if (!only) return {numbers.begin(), numbers.end()};
    return std::ranges::count(numbers, *only) ? std::vector{*only} : std::vector<u32>();
}

bool isOneOf(const ResourceHandle& resource, std::initializer_list<Type> types)
{
    return resource && std::ranges::count(types, resource->getType()) != 0;
}

bool haveSameNumber(const ResourceImp& a, const ResourceImp& b)
{
    return a.getType() == b.getType() && a.getValue() == b.getValue();
}

OzuSignal signalOf(const ResourceHandle& resource)
{
    if (!resource) return {};
    const u32 value = resource->getValue();
    switch (resource->getType()) {
    case Type::counter: return {OzuSignal::counter, value};
    case Type::intTrig: return {OzuSignal::intTrig, value};
    case Type::pin: return {OzuSignal::pin, value};
    case Type::extTrig: return {OzuSignal::extTrig, value};
    case Type::synlinkLine: return {OzuSignal::synlinkLine, value};
    case Type::timebase: return {OzuSignal::timebase, value};
    case Type::logicLevel: return {OzuSignal::logicLevel, value};
    default: return {}; // not a signal of the chip
    }
}

} // namespace

// ---- Pins ---------------------------------------------------------------------------------------------------------

u32 OzuPinResourceImp::getPinMode() const
{
    return mode_.value_or(getValue() < firstCounterPin ? 2 : hasRole(getValue(), outputRole));
}

std::vector<u32> OzuPinResourceImp::getCandidates() const
{
    constexpr u32 order[ozuPins] = {0,  1,  2,  3,  4,  5,  6,  7,  16, 17, 18, 19, 20, 21, 22, 23, 8,  9,  10, 11,
                                    12, 13, 14, 15, 24, 25, 26, 27, 28, 29, 30, 31, 32, 33, 34, 35, 36, 37, 38, 39};
    return restricted(order, requiredNumber_);
}

bool OzuPinResourceImp::conflictsWith(const ResourceImp& earlier) const
{
    if (const auto* counter = earlier.as<OzuCounterResourceImp>()) return !counter->canUsePin(*this);
    // Internal trigger 0 can listen to every pin. Any other trigger can listen only to the pins whose number modulo 8
    // is its own number.
    if (const auto* trigger = earlier.as<OzuIntTrigResourceImp>())
        return trigger->getSource() == this && trigger->getValue() != 0 &&
               trigger->getValue() != getValue() % ozuIntTrigs;
    return haveSameNumber(*this, earlier) &&
           (isEventPin(getValue()) || getPinMode() != 0 || earlier.as<OzuPinResourceImp>()->getPinMode() != 0);
}

void OzuPinResourceImp::unreserve(Status&)
{
    Status ignored;
    runRegardless(ignored, [this](Status& own) { send(0, own); });
}

void OzuPinResourceImp::send(u32 mode, Status& status) const
{
    OzuPinBlock pins;
    pins[getValue()] = {.selected = 1, .mode = mode};
    kernelOzuPinResource(device(), MemoryBlock::wrap(&pins, sizeof pins).reference(), status);
}

// ---- Internal triggers --------------------------------------------------------------------------------------------

std::vector<u32> OzuIntTrigResourceImp::getCandidates() const
{
    constexpr u32 order[ozuIntTrigs] = {7, 6, 5, 4, 3, 2, 1, 0};
    return restricted(order, requiredNumber_);
}

bool OzuIntTrigResourceImp::conflictsWith(const ResourceImp& earlier) const
{
    return haveSameNumber(*this, earlier);
}

void OzuIntTrigResourceImp::reserve(Status& status)
{
    OzuIntTrigRecord record{getValue(), controlWord_, signalOf(source_)};
    if (source_ && record.source.kind == OzuSignal::none) return status.fail(GRABIX_ERROR_INVALID_RESOURCE);
    if (record.source.kind == OzuSignal::logicLevel) record.source.value = record.source.value == ozuLow;
    kernelOzuIntTrigResource(device(), &record, status);
}

void OzuIntTrigResourceImp::unreserve(Status& status)
{
    const OzuIntTrigRecord record{.line = getValue()};
    kernelOzuIntTrigResource(device(), &record, status);
}

// ---- Counters -----------------------------------------------------------------------------------------------------

void OzuCounterResourceImp::reset()
{
    requiredNumber_.reset();
    configuration_ = {};
    inputs_ = {};
}

void OzuCounterResourceImp::setGate(ResourceHandle gate, Status& status)
{
    const bool isHigh = isOneOf(gate, {Type::logicLevel}) && gate->getValue() == ozuHigh;
    if (gate && !isHigh && !isOneOf(gate, {Type::pin, Type::intTrig, Type::synlinkLine}))
        return status.fail(GRABIX_ERROR_INVALID_RESOURCE);
    inputs_[ozuGate] = std::move(gate);
}

void OzuCounterResourceImp::setSource(ResourceHandle source, Status& status)
{
    if (source && !isOneOf(source, {Type::pin, Type::intTrig, Type::timebase}))
        return status.fail(GRABIX_ERROR_INVALID_RESOURCE);
    inputs_[ozuSource] = std::move(source);
}

bool OzuCounterResourceImp::fitsSimpleCounter() const
{
    const OzuCounterConfiguration& c = configuration_;
    return c.sourcePolarity != 0 && c.gatePolarity != 0 && c.word3 == 0 && c.outputPolarity != 0 && c.word5 != 1 &&
           c.word6 != 0 && c.word10 == 0 && c.word11 == 1 && c.word12 == 1 && c.word13 == 0 && c.word14 == 2 &&
           c.word15 == 1 && !inputs_[ozuAuxTrigger] && !isOneOf(inputs_[ozuGate], {Type::synlinkLine});
}

std::vector<u32> OzuCounterResourceImp::getCandidates() const
{
    constexpr u32 order[ozuCounters] = {5, 4, 3, 2, 1, 0};
    return restricted(std::span(order).last(fitsSimpleCounter() ? ozuCounters : firstSimpleCounter), requiredNumber_);
}

bool OzuCounterResourceImp::conflictsWith(const ResourceImp& earlier) const
{
    return haveSameNumber(*this, earlier);
}

bool OzuCounterResourceImp::canUsePin(const OzuPinResourceImp& pin) const
{
    const auto isOwn = [&](PinRole role) { return pin.getValue() == pinOf(getValue(), role); };
    const auto reaches = [&](PinRole role) {
        return getValue() < firstSimpleCounter ? hasRole(pin.getValue(), role) : isOwn(role);
    };
    if (inputs_[ozuOutputPin].get() == &pin) return isOwn(outputRole);
    if (inputs_[ozuGate].get() == &pin) return reaches(gateRole);
    return inputs_[ozuSource].get() != &pin || reaches(sourceRole);
}

OzuCounterRecord OzuCounterResourceImp::describe() const
{
    const OzuCounterConfiguration& c = configuration_;
    OzuCounterRecord record{
        .counter = getValue(),
        .sourcePolarity = c.sourcePolarity,
        .gatePolarity = c.gatePolarity,
        .word3 = c.word3,
        .outputPolarity = c.outputPolarity,
        .word5 = c.word5,
        .word6 = c.word6,
        .mode = c.mode,
        .loadA = c.loadA + (c.word10 == 1) - (c.word10 == 0),
        .loadB = c.loadB - (c.word10 == 0),
        .word10 = c.word10,
        .word11 = c.word11,
        .word12 = c.word12,
        .word13 = c.word13,
        .word14 = c.word14,
        .word15 = c.word15,
        .word16 = c.word16,
    };
    for (u32 input = 0; input < ozuCounterInputs; ++input) {
        const OzuSignal signal = signalOf(inputs_[input]);
        record.inputKinds[input] = signal.kind;
        record.inputValues[input] = signal.value;
    }
    return record;
}

void OzuCounterResourceImp::configure(Status& status) const
{
    const OzuCounterRecord record = describe();
    if (status.ok()) kernelOzuCounterResource(device(), &record, status);
}

void OzuCounterResourceImp::arm(Status& status) const
{
    const OzuCounterRecord record = describe();
    if (status.ok()) kernelStartOzuCounter(device(), &record, status);
}

void OzuCounterResourceImp::unreserve(Status& status)
{
    OzuCounterRecord record = describe();
    record.release = 1;
    kernelOzuCounterResource(device(), &record, status);
}

// ---- External triggers --------------------------------------------------------------------------------------------

OzuExtTrigResourceImp::OzuExtTrigResourceImp(ResourceManager& chip, u32 boardLine)
    : ResourceImp(type, chip), chip_(chip), boardLine_(boardLine)
{
}

OzuExtTrigResourceImp::OzuExtTrigResourceImp(ResourceManager& chip, ResourceHandle source, bool high)
    : ResourceImp(type, chip), chip_(chip), source_(std::move(source)), high_(high)
{
}

std::vector<u32> OzuExtTrigResourceImp::getCandidates() const
{
    if (source_) return {0, 1, 2, 3};
    if (boardLine_ >= ozuBoardLines) return {};
    return {ozuFirstBoardLine + boardLine_};
}

// Several resources can share a line if they carry the signal of the same event slot with the same polarity. Any number
// of resources can listen to an external line of the board.
bool OzuExtTrigResourceImp::conflictsWith(const ResourceImp& earlier) const
{
    if (!haveSameNumber(*this, earlier) || !source_) return false;
    const OzuExtTrigResourceImp& other = *earlier.as<OzuExtTrigResourceImp>();
    return !(followsEvent() && other.followsEvent() && source_->isOpen() && other.source_->isOpen() &&
             haveSameNumber(*source_, *other.source_) && high_ == other.high_);
}

void OzuExtTrigResourceImp::connect(bool high, Status& status) const
{
    TriggerConnectionRecord record{TriggerConnectionRecord::ozuExtTrig, getValue(), high};
    if (followsEvent()) {
        record.sourceKind = TriggerConnectionRecord::eventSlot;
        record.sourceValue = source_->getValue();
    }
    kernelExtTrigPinResource(device(), &record, status);
}

void OzuExtTrigResourceImp::reserve(Status& status)
{
    if (source_) connect(high_, status);
    const OzuLineRecord record{getValue(), signalOf(source_)};
    if (status.ok()) kernelOzuExtTrigResource(device(), &record, status);
    if (status.failed()) unreserve(status);
}

void OzuExtTrigResourceImp::unreserve(Status& status)
{
    const auto stillUsesLine = [this](const auto& other) { return other.isReserved() && haveSameNumber(*this, other); };
    if (chip_.count<OzuExtTrigResourceImp>(stillUsesLine) != 0) return;
    const OzuLineRecord line{.line = getValue()};
    runRegardless(status, [&](Status& own) { kernelOzuExtTrigResource(device(), &line, own); });
    if (!followsEvent()) return;
    const TriggerConnectionRecord connection{TriggerConnectionRecord::ozuExtTrig, getValue(), high_};
    runRegardless(status, [&](Status& own) { kernelExtTrigPinResource(device(), &connection, own); });
}

void OzuExtTrigResourceImp::invertPolarity(Status& status)
{
    if (!source_) status.fail(GRABIX_ERROR_CANNOT_PERFORM);
    if (status.ok()) connect(!high_, status);
    if (status.ok()) high_ = !high_;
}

// ---- Synlink lines ------------------------------------------------------------------------------------------------

OzuSynlinkLineResourceImp::OzuSynlinkLineResourceImp(ResourceManager& chip, u32 line, ResourceHandle source)
    : ResourceImp(type, chip), line_(line), source_(std::move(source))
{
}

std::vector<u32> OzuSynlinkLineResourceImp::getCandidates() const
{
    return line_ < ozuSynlinkLines ? std::vector{line_} : std::vector<u32>();
}

bool OzuSynlinkLineResourceImp::conflictsWith(const ResourceImp& earlier) const
{
    return haveSameNumber(*this, earlier) && source_ && earlier.as<OzuSynlinkLineResourceImp>()->source_;
}

void OzuSynlinkLineResourceImp::reserve(Status& status)
{
    if (!source_) return;
    if (!isOneOf(source_, {Type::intTrig, Type::extTrig})) return status.fail(GRABIX_ERROR_INVALID_RESOURCE);
    const OzuLineRecord record{line_, signalOf(source_)};
    kernelOzuSynlinkLineResource(device(), &record, status);
}

void OzuSynlinkLineResourceImp::unreserve(Status& status)
{
    const OzuLineRecord record{.line = line_};
    if (source_) kernelOzuSynlinkLineResource(device(), &record, status);
}

// ---- Creation -----------------------------------------------------------------------------------------------------

OzuCounterHandle OzuResourceManager::createCounter()
{
    return create<OzuCounterResourceImp>(*this);
}

OzuPinHandle OzuResourceManager::createPin(std::optional<u32> pin)
{
    return create<OzuPinResourceImp>(*this, pin);
}

OzuIntTrigHandle OzuResourceManager::createIntTrig(ResourceHandle source, OzuControlWord controlWord)
{
    OzuIntTrigHandle trigger = create<OzuIntTrigResourceImp>(*this);
    trigger->setSource(std::move(source));
    trigger->setControlWord(controlWord);
    return trigger;
}

OzuExtTrigHandle OzuResourceManager::createExtTrig(u32 boardLine)
{
    return create<OzuExtTrigResourceImp>(*this, boardLine);
}

OzuExtTrigHandle OzuResourceManager::createExtTrig(ResourceHandle source, bool high)
{
    return create<OzuExtTrigResourceImp>(*this, std::move(source), high);
}

OzuSynlinkLineHandle OzuResourceManager::createSynlinkLine(u32 line, ResourceHandle source)
{
    return create<OzuSynlinkLineResourceImp>(*this, line, std::move(source));
}

ResourceHandle createTimebase(OzuTimebase timebase)
{
    return std::make_shared<FixedResourceImp>(Type::timebase, timebase);
}

ResourceHandle createLogicLevel(OzuLogicLevel level)
{
    return std::make_shared<FixedResourceImp>(Type::logicLevel, level);
}

ResourceHandle createClock(u32 selector, OzuResourceManager& chip, ResourceSet& set, Status& status)
{
    switch (selector) {
    case 1: return set.add(chip.createPin(ozuClockPin));
    case 2: return createTimebase(ozu50MHz);
    case 3: return createTimebase(ozu100kHz);
    default: status.fail(GRABIX_ERROR_INVALID_RESOURCE); return nullptr;
    }
}
