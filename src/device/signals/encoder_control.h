// Controls the shaft encoder of a board. All units share one counter of the encoder's steps. Each unit has a scaler,
// which outputs a signal for every `divideFactor` steps.
#pragma once

#include <array>
#include <functional>
#include <memory>

#include "device/signals/signal_ids.h"

class EncoderCounter {
public:
    virtual ~EncoderCounter() = default;

    struct Settings {
        u32 phaseAPolarity = 1;
        u32 phaseBPolarity = 1;
        bool filter = false;
        u32 countingMode = 0;
    } settings;

    virtual bool isPhaseAPolarityValid(u32) const { return true; }
    virtual bool isPhaseBPolarityValid(u32) const { return true; }
    virtual bool isFilterValid(bool) const { return true; }
    virtual bool isCountingModeValid(u32) const { return true; }
    virtual bool supportsPosition() const { return true; }

    virtual void applyConfiguration(Status& status) = 0; // starts counting with `settings`
    virtual void resetPosition(Status& status) = 0;
    virtual u64 readPosition(Status& status) = 0;

    // These change a setting while the counter is running.
    virtual void setPhaseAPolarity(u32 value, Status& status) = 0;
    virtual void setPhaseBPolarity(u32 value, Status& status) = 0;
    virtual void setFilter(bool value, Status& status) = 0;
    virtual void setCountingMode(u32 value, Status& status) = 0;
};

class EncoderScaler {
public:
    explicit EncoderScaler(u32 unit) : unit(unit) {}
    virtual ~EncoderScaler() = default;
    const u32 unit;
    u32 divideFactor = 1;

    virtual bool isDivideFactorValid(u32 factor) const { return factor != 0; }
    virtual void apply(Status& status) = 0;
    virtual void release(Status& status) = 0;
    virtual void reset(Status& status) = 0; // starts the division again, because the counter was reset
    virtual void setDivideFactor(u32 factor, Status& status) = 0;
};

// Guarded by the board's lock. The functions for a unit fail with GRABIX_ERROR_NO_ENCODER if the unit has no scaler, or
// if the board has no counter or doesn't support an encoder.
class EncoderControl {
public:
    // `isSupported` is called for each operation, because the result can depend on what is plugged into the board.
    explicit EncoderControl(std::function<bool()> isSupported) : isSupported_(std::move(isSupported)) {}
    ~EncoderControl();

    void setEncoderCounter(std::unique_ptr<EncoderCounter> counter) { counter_ = std::move(counter); }
    void setEncoderScaler(std::unique_ptr<EncoderScaler> scaler, Status& status);
    void removeEncoderScaler(u32 unit);
    const EncoderScaler* getEncoderScaler(u32 unit) const { return scalers_.at(unit).get(); }

    bool hasEncoder(u32 unit) const;
    void enableEncoder(u32 unit, Status& status);
    void disableEncoder(u32 unit, Status& status);
    bool getEncoderEnable(u32 unit, Status& status) const;

    // The divide factor belongs to the unit's scaler. The other settings belong to the counter, so they apply to all
    // units. If the scaler or counter to which a setting belongs is running, a new value is sent to it immediately.
    // Otherwise, the value is sent at the next start.
    u32 getPhaseAPolarity(u32 unit, Status& status) const;
    void setPhaseAPolarity(u32 unit, u32 value, Status& status);
    u32 getPhaseBPolarity(u32 unit, Status& status) const;
    void setPhaseBPolarity(u32 unit, u32 value, Status& status);
    bool getFilter(u32 unit, Status& status) const;
    void setFilter(u32 unit, bool value, Status& status);
    u32 getCountingMode(u32 unit, Status& status) const;
    void setCountingMode(u32 unit, u32 value, Status& status);
    u32 getDivideFactor(u32 unit, Status& status) const;
    void setDivideFactor(u32 unit, u32 factor, Status& status);

    void resetPosition(u32 unit, Status& status);
    u64 getPosition(u32 unit, Status& status); // also enables the encoder, but only if the position can be read

    // Enables the unit's encoder. Returns the output of its scaler, as a source for drives and for the gate of the
    // pattern generator.
    KernelSource useScaledEncoder(u32 unit, Status& status);

private:
    bool isCounting() const { return enabled_[0] || enabled_[1]; }
    bool checkPresent(u32 unit, Status& status) const;
    void stopScaler(u32 unit, Status& status);
    template <class Value>
    void changeCounterSetting(u32 unit, Value value, Value EncoderCounter::Settings::*setting,
                              bool (EncoderCounter::*isValid)(Value) const,
                              void (EncoderCounter::*send)(Value, Status&), i32 error, Status& status);

    const std::function<bool()> isSupported_;
    std::unique_ptr<EncoderCounter> counter_;
    std::array<std::unique_ptr<EncoderScaler>, 2> scalers_;
    std::array<bool, 2> enabled_{};
};
