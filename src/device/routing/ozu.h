// The parts of the timing chip `Ozu` as resources. Settings are made before their set is allocated.
#pragma once

#include <array>
#include <optional>

#include "device/routing/resources.h"
#include "protocol/routing_records.h"

inline constexpr u32 ozuBoardLines = ozuExtTrigs - ozuFirstBoardLine; // the external lines that reach the chip

class OzuPinResourceImp final : public ResourceImp {
public:
    static constexpr ResourceType type = ResourceType::pin;
    OzuPinResourceImp(ResourceManager& chip, std::optional<u32> pin) : ResourceImp(type, chip), only_(pin) {}

    // Reaches the driver with the next reservation. Users can share a pin only in mode 0.
    void setPinMode(u32 mode) { mode_ = mode; }
    u32 getPinMode() const;

private:
    std::vector<u32> getCandidates() const override;
    bool conflictsWith(const ResourceImp& earlier) const override;
    void reserve(Status& status) override { send(getPinMode(), status); }
    void unreserve(Status&) override;
    void send(u32 mode, Status& status) const;

    const std::optional<u32> only_;
    std::optional<u32> mode_;
};
using OzuPinHandle = std::shared_ptr<OzuPinResourceImp>;

// A line inside the chip that passes any of its signals on.
class OzuIntTrigResourceImp final : public ResourceImp {
public:
    static constexpr ResourceType type = ResourceType::intTrig;
    explicit OzuIntTrigResourceImp(ResourceManager& chip) : ResourceImp(type, chip) {}

    void restrictToLine(u32 line) { only_ = line; }
    void setSource(ResourceHandle source) { source_ = std::move(source); }
    void setControlWord(OzuControlWord word) { controlWord_ = word; }
    const ResourceImp* getSource() const { return source_.get(); }

private:
    std::vector<u32> getCandidates() const override;
    bool conflictsWith(const ResourceImp& earlier) const override;
    void reserve(Status& status) override;
    void unreserve(Status& status) override;

    std::optional<u32> only_;
    ResourceHandle source_;
    OzuControlWord controlWord_ = ozuAsItIs;
};
using OzuIntTrigHandle = std::shared_ptr<OzuIntTrigResourceImp>;

// The control word that makes a signal of this polarity active high.
constexpr OzuControlWord controlWordFor(bool activeHigh)
{
    return activeHigh ? ozuAsItIs : ozuInverted;
}

// As in OzuCounterRecord, with the loads in ticks.
struct OzuCounterConfiguration {
    u32 sourcePolarity = 1;
    u32 gatePolarity = 1;
    u32 word3 = 0;
    u32 outputPolarity = 1;
    u32 word5 = 0;
    u32 word6 = 1;
    OzuCounterMode mode = ozuOnEachGateEdge;
    u32 loadA = 0;
    u32 loadB = 0;
    u32 word10 = 0;
    u8 word11 = 1;
    u32 word12 = 1;
    u8 word13 = 0;
    u32 word14 = 2;
    u8 word15 = 1;
    u32 word16 = 0;
};

class OzuCounterResourceImp final : public ResourceImp {
public:
    static constexpr ResourceType type = ResourceType::counter;
    explicit OzuCounterResourceImp(ResourceManager& chip) : ResourceImp(type, chip) {}

    void restrictToCounter(u32 counter) { only_ = counter; }
    void setConfiguration(const OzuCounterConfiguration& configuration) { configuration_ = configuration; }
    void reset(); // as it was made

    // None takes an input away. One that the chip can't connect there is GRABIX_ERROR_INVALID_RESOURCE.
    void setOutputPin(OzuPinHandle pin) { inputs_[ozuOutputPin] = std::move(pin); }
    void setGate(ResourceHandle gate, Status& status);     // pin, internal trigger, Synlink line, high level
    void setSource(ResourceHandle source, Status& status); // pin, internal trigger, timebase
    void setAuxTrigger(OzuIntTrigHandle trigger) { inputs_[ozuAuxTrigger] = std::move(trigger); }
    void setArmTrigger(OzuIntTrigHandle trigger) { inputs_[ozuArmTrigger] = std::move(trigger); }

    // While it is reserved. Nothing after an error.
    void configure(Status& status) const; // sends the configuration again
    void arm(Status& status) const;       // lets it run

    bool canUsePin(const OzuPinResourceImp& pin) const; // with the numbers that both have now

private:
    std::vector<u32> getCandidates() const override;
    bool conflictsWith(const ResourceImp& earlier) const override;
    void reserve(Status& status) override { configure(status); }
    void unreserve(Status& status) override;
    bool fitsSimpleCounter() const;
    OzuCounterRecord describe() const;

    std::optional<u32> only_;
    OzuCounterConfiguration configuration_;
    std::array<ResourceHandle, ozuCounterInputs> inputs_;
};
using OzuCounterHandle = std::shared_ptr<OzuCounterResourceImp>;

// A line between the chip and the rest of the board.
class OzuExtTrigResourceImp final : public ResourceImp {
public:
    static constexpr ResourceType type = ResourceType::extTrig;
    OzuExtTrigResourceImp(ResourceManager& chip, u32 boardLine);
    OzuExtTrigResourceImp(ResourceManager& chip, ResourceHandle source, bool high);

    void invertPolarity(Status& status); // at once, of one that has a source and is reserved

private:
    std::vector<u32> getCandidates() const override;
    bool conflictsWith(const ResourceImp& earlier) const override;
    void reserve(Status& status) override;
    void unreserve(Status& status) override;
    bool followsEvent() const { return source_ && source_->getType() == ResourceType::event; }
    void connect(bool high, Status& status) const;

    const ResourceManager& chip_;
    const u32 boardLine_ = 0; // without a source
    const ResourceHandle source_;
    bool high_ = true;
};
using OzuExtTrigHandle = std::shared_ptr<OzuExtTrigResourceImp>;

// With a source the chip drives the line; without, it listens.
class OzuSynlinkLineResourceImp final : public ResourceImp {
public:
    static constexpr ResourceType type = ResourceType::synlinkLine;
    OzuSynlinkLineResourceImp(ResourceManager& chip, u32 line, ResourceHandle source);

private:
    std::vector<u32> getCandidates() const override;
    bool conflictsWith(const ResourceImp& earlier) const override;
    void reserve(Status& status) override;
    void unreserve(Status& status) override;

    const u32 line_;
    const ResourceHandle source_;
};
using OzuSynlinkLineHandle = std::shared_ptr<OzuSynlinkLineResourceImp>;

// A number that the chip lacks is found out by the allocation: GRABIX_ERROR_NOT_ENOUGH_RESOURCES.
class OzuResourceManager : public ResourceManager {
public:
    using ResourceManager::ResourceManager;

    OzuCounterHandle createCounter();
    OzuPinHandle createPin(std::optional<u32> pin = {}); // without a number: any that suits its users
    OzuIntTrigHandle createIntTrig(ResourceHandle source = {}, OzuControlWord controlWord = ozuAsItIs);
    OzuExtTrigHandle createExtTrig(u32 boardLine);                    // one of the board's external lines
    OzuExtTrigHandle createExtTrig(ResourceHandle source, bool high); // event, Synlink line, internal trigger
    OzuSynlinkLineHandle createSynlinkLine(u32 line, ResourceHandle source = {}); // internal or external trigger
};

ResourceHandle createTimebase(OzuTimebase timebase);
ResourceHandle createLogicLevel(OzuLogicLevel level);

// The clock that pulses and the pattern generator name by 1 (the clock pin, which joins the set), 2 (50 MHz) or 3
// (100 kHz). Others are GRABIX_ERROR_INVALID_RESOURCE.
ResourceHandle createClock(u32 selector, OzuResourceManager& chip, ResourceSet& set, Status& status);
