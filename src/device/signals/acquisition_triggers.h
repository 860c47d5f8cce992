// An acquisition trigger ties a trigger line to an action of the acquisition: start it, run through the buffer list,
// acquire a buffer, end it. A unit takes its triggers through its states: acquired with the configuration, programmed
// with the commit.
#pragma once

#include <memory>
#include <vector>

#include "grabix/signals.h"
#include "protocol/records.h"
#include "runtime/status.h"

class AttributeOwner;

enum class TriggerAction : u32 {
    none = GRABIX_TRIGGER_OFF,
    startOfAcquisition = GRABIX_TRIGGER_START,
    bufferList = GRABIX_TRIGGER_BUFFER_LIST,
    buffer = GRABIX_TRIGGER_BUFFER,
    endOfAcquisition = GRABIX_TRIGGER_END,
};

enum TriggerDelayKind : u32 {
    delayInEncoderSteps = GRABIX_DELAY_ENCODER_STEPS,
    delayInMilliseconds = GRABIX_DELAY_MILLISECONDS,
};

struct TriggerSettings {
    u32 lineKind = 0;
    u32 line = 0;
    TriggerAction action = TriggerAction::none;
    bool high = true; // the level that counts
    double delay = 0;
    u32 delayKind = delayInMilliseconds;

    // A line has one action, and an action one line.
    bool displaces(const TriggerSettings& other) const
    {
        return (lineKind == other.lineKind && line == other.line) || action == other.action;
    }
};

class AcquisitionTrigger {
public:
    virtual ~AcquisitionTrigger() = default;
    virtual std::unique_ptr<AcquisitionTrigger> clone() const = 0;

    virtual AcquisitionTriggerRecord describe(Status& status) const = 0;
    virtual void acquire(Status& status) = 0; // checks it against the board and takes its resources
    virtual void release(Status& status) = 0; // nothing when it has none
    virtual void program(Status& status) = 0;
    virtual void unprogram(Status& status) = 0; // also after an error; nothing when it isn't programmed

    TriggerSettings settings;
};

// Guarded by the board's lock.
class AcquisitionTriggerList {
public:
    AcquisitionTriggerList(AttributeOwner& unit, std::unique_ptr<AcquisitionTrigger> prototype);
    ~AcquisitionTriggerList();

    // Takes the place of the first trigger on the same line or with the same action.
    void configure(const TriggerSettings& settings, Status& status);
    void clear(u32 lineKind, u32 line);
    void clearAll();
    void replaceAll(const std::vector<TriggerSettings>& settings); // by some that have been in a list before

    void acquireAll(Status& status);
    void releaseAll(Status& status);
    void programAll(Status& status);
    void unprogramAll(Status& status);

    u32 count() const { return static_cast<u32>(triggers_.size()); }
    void exportRecords(AcquisitionTriggerRecord* records, Status& status) const; // count() of them
    std::vector<TriggerSettings> listSettings() const;

    bool hasAction(TriggerAction action) const { return getByAction(action) != nullptr; }
    const TriggerSettings* getByAction(TriggerAction action) const; // the first, or none

private:
    std::unique_ptr<AcquisitionTrigger> make(const TriggerSettings& settings) const;

    AttributeOwner& unit_;
    std::unique_ptr<AcquisitionTrigger> prototype_;
    std::vector<std::unique_ptr<AcquisitionTrigger>> triggers_;
};
