// Resources for the parts of the timing chip `Ozu`. Configure a resource before you allocate the ResourceSet that
// contains it.
#pragma once

#include <array>
#include <optional>

#include "device/routing/resources.h"
#include "protocol/routing_records.h"

inline constexpr u32 ozuBoardLines = ozuExtTrigs - ozuFirstBoardLine; // the external lines that reach the chip

class OzuPinResourceImp final : public ResourceImp {
public:
    static constexpr ResourceType type = ResourceType::pin;
    OzuPinResourceImp(ResourceManager& chip, std::optional<u32> pin) : ResourceImp(type, chip), requiredNumber_(pin) {}

    // Takes effect at the next reservation. Several users can share a pin only if all of them use mode 0, and if no
    // event slot can lead to this pin.
    void setPinMode(u32 mode) { mode_ = mode; }
    u32 getPinMode() const;

private:
    std::vector<u32> getCandidates() const override;
    bool conflictsWith(const ResourceImp& earlier) const override;
    void reserve(Status& status) override { send(getPinMode(), status); }
    void unreserve(Status&) override;
    void send(u32 mode, Status& status) const;

    const std::optional<u32> requiredNumber_;
    std::optional<u32> mode_;
};
using OzuPinHandle = std::shared_ptr<OzuPinResourceImp>;

// An internal trigger: a line inside the chip that passes on any signal of the chip.
class OzuIntTrigResourceImp final : public ResourceImp {
public:
    static constexpr ResourceType type = ResourceType::intTrig;
    explicit OzuIntTrigResourceImp(ResourceManager& chip) : ResourceImp(type, chip) {}

    void restrictToLine(u32 line) { requiredNumber_ = line; }
    void setSource(ResourceHandle source) { source_ = std::move(source); }
    void setControlWord(OzuControlWord word) { controlWord_ = word; }
    const ResourceImp* getSource() const { return source_.get(); }

private:
    std::vector<u32> getCandidates() const override;
    bool conflictsWith(const ResourceImp& earlier) const override;
    void reserve(Status& status) override;
    void unreserve(Status& status) override;

    std::optional<u32> requiredNumber_;
    ResourceHandle source_;
    OzuControlWord controlWord_ = ozuAsItIs;
};
using OzuIntTrigHandle = std::shared_ptr<OzuIntTrigResourceImp>;

// Returns the control word for a source of this polarity, so that the output is active high.
constexpr OzuControlWord controlWordFor(bool activeHigh)
{
    return activeHigh ? ozuAsItIs : ozuInverted;
}

// The same settings as in OzuCounterRecord, except that loadA and loadB are in ticks.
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

    void restrictToCounter(u32 counter) { requiredNumber_ = counter; }
    void setConfiguration(const OzuCounterConfiguration& configuration) { configuration_ = configuration; }
    void reset(); // restores the state of a new counter

    // These connect the counter's output pin and its inputs. nullptr removes a connection. If the chip can't connect
    // the given kind of resource there, the function fails with GRABIX_ERROR_INVALID_RESOURCE.
    void setOutputPin(OzuPinHandle pin) { inputs_[ozuOutputPin] = std::move(pin); }
    void setGate(ResourceHandle gate, Status& status);     // pin, internal trigger, Synlink line, high level
    void setSource(ResourceHandle source, Status& status); // pin, internal trigger, timebase
    void setAuxTrigger(OzuIntTrigHandle trigger) { inputs_[ozuAuxTrigger] = std::move(trigger); }
    void setArmTrigger(OzuIntTrigHandle trigger) { inputs_[ozuArmTrigger] = std::move(trigger); }

    // The counter must be reserved. Both do nothing after an error.
    void configure(Status& status) const; // sends a changed configuration; reserving has sent the first one
    void arm(Status& status) const;       // lets the counter run

    bool canUsePin(const OzuPinResourceImp& pin) const; // with the present numbers of both

private:
    std::vector<u32> getCandidates() const override;
    bool conflictsWith(const ResourceImp& earlier) const override;
    void reserve(Status& status) override { configure(status); }
    void unreserve(Status& status) override;
    bool fitsSimpleCounter() const;
    OzuCounterRecord describe() const;

    std::optional<u32> requiredNumber_;
    OzuCounterConfiguration configuration_;
    std::array<ResourceHandle, ozuCounterInputs> inputs_;
};
using OzuCounterHandle = std::shared_ptr<OzuCounterResourceImp>;

// An external trigger: a line between the chip and the rest of the board.
class OzuExtTrigResourceImp final : public ResourceImp {
public:
    static constexpr ResourceType type = ResourceType::extTrig;
    OzuExtTrigResourceImp(ResourceManager& chip, u32 boardLine);
    OzuExtTrigResourceImp(ResourceManager& chip, ResourceHandle source, bool high);

    // Takes effect immediately. The resource must be reserved and have a source.
    void invertPolarity(Status& status);

private:
    std::vector<u32> getCandidates() const override;
    bool conflictsWith(const ResourceImp& earlier) const override;
    void reserve(Status& status) override;
    void unreserve(Status& status) override;
    bool followsEvent() const { return source_ && source_->getType() == ResourceType::event; }
    void connect(bool high, Status& status) const;

    const ResourceManager& chip_;
    const u32 boardLine_ = 0; // used if there is no source
    const ResourceHandle source_;
    bool high_ = true;
};
using OzuExtTrigHandle = std::shared_ptr<OzuExtTrigResourceImp>;

// A Synlink line at the chip. With a source, the chip drives the line. Without a source, it listens to the line.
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

// If a resource is created with a number that the chip doesn't have, only its allocation fails, with
// GRABIX_ERROR_NOT_ENOUGH_RESOURCES.
class OzuResourceManager : public ResourceManager {
public:
    using ResourceManager::ResourceManager;

    OzuCounterHandle createCounter();
    OzuPinHandle createPin(std::optional<u32> pin = {}); // nullopt: any pin that suits its users
    OzuIntTrigHandle createIntTrig(ResourceHandle source = {}, OzuControlWord controlWord = ozuAsItIs);

    // An external trigger listens to an external line of the board, or passes on the signal of its source. This can be
    // an event, a Synlink line or an internal trigger.
    OzuExtTrigHandle createExtTrig(u32 boardLine);
    OzuExtTrigHandle createExtTrig(ResourceHandle source, bool high);

    // The source of a Synlink line can be an internal or external trigger.
    OzuSynlinkLineHandle createSynlinkLine(u32 line, ResourceHandle source = {});
};

ResourceHandle createTimebase(OzuTimebase timebase);
ResourceHandle createLogicLevel(OzuLogicLevel level);

// Returns the clock for a number that pulses and the pattern generator use: 1 = the clock pin, which is added to the
// set, 2 = 50 MHz, 3 = 100 kHz. Fails with GRABIX_ERROR_INVALID_RESOURCE for other numbers.
ResourceHandle createClock(u32 selector, OzuResourceManager& chip, ResourceSet& set, Status& status);
