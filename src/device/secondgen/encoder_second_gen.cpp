#include "device/secondgen/encoder_second_gen.h"

namespace {

// Each setting has only one valid value, so there is nothing to send to the board.
class EncoderCounterOzuBased final : public EncoderCounter {
public:
    bool isPhaseAPolarityValid(u32 value) const override { return value == 1; }
    bool isPhaseBPolarityValid(u32 value) const override { return value == 1; }
    bool isFilterValid(bool value) const override { return !value; }
    bool isCountingModeValid(u32 value) const override { return value == 0; }
    bool supportsPosition() const override { return false; }

    void applyConfiguration(Status&) override {}
    void resetPosition(Status&) override {}
    u64 readPosition(Status&) override { return 0; }

    void setPhaseAPolarity(u32, Status&) override {}
    void setPhaseBPolarity(u32, Status&) override {}
    void setFilter(bool, Status&) override {}
    void setCountingMode(u32, Status&) override {}
};

class EncoderScalerOzuBased final : public EncoderScaler {
public:
    EncoderScalerOzuBased(OzuResourceManager& chip, u32 unit) : EncoderScaler(unit), chip_(chip)
    {
        divideFactor = lowestFactor;
    }

    OzuCounterHandle counter() const { return counter_.lock(); }

    bool isDivideFactorValid(u32 factor) const override { return factor >= lowestFactor; }

    void apply(Status& status) override
    {
        constexpr u32 encoderCounter = 2, encoderPins[] = {31, 29};
        ResourceSet resources;
        // A drive, pulse or gate that follows the encoder may still own the former counter. Then use it again, because
        // a new one couldn't get the same number.
        const OzuCounterHandle counter = resources.add(counter_.expired() ? chip_.createCounter() : counter_.lock());
        for (const u32 pin : encoderPins) resources.add(chip_.createPin(pin))->setPinMode(0);
        counter->restrictToCounter(encoderCounter);
        counter->setSource(createTimebase(ozu50MHz), status);
        counter->setOutputPin(resources.add(chip_.createPin()));
        counter->setConfiguration(configurationFor(divideFactor));
        resources.reserve(status);
        counter->arm(status);
        if (status.failed()) return;
        resources_ = std::move(resources);
        counter_ = counter;
    }

    void release(Status& status) override { resources_.clear(status); }
    void reset(Status& status) override { load(divideFactor, status); }

    void setDivideFactor(u32 factor, Status& status) override
    {
        load(factor, status);
        if (status.ok()) return;
        Status ignored;
        load(divideFactor, ignored);
    }

private:
    static constexpr u32 lowestFactor = 2;

    static OzuCounterConfiguration configurationFor(u32 factor)
    {
        return {.mode = ozuTrain,
                .loadA = factor - factor / 2,
                .loadB = factor / 2,
                .word10 = 4,
                .word14 = 3,
                .word15 = 0,
                .word16 = 2};
    }

    void load(u32 factor, Status& status) const
    {
        counter()->setConfiguration(configurationFor(factor));
        counter()->configure(status);
        counter()->arm(status);
    }

    OzuResourceManager& chip_;
    ResourceSet resources_;
    std::weak_ptr<OzuCounterResourceImp> counter_; // owned by resources_, and by users of useEncoderDivider()
};

} // namespace

std::unique_ptr<EncoderCounter> makeEncoderCounterOzuBased()
{
    return std::make_unique<EncoderCounterOzuBased>();
}

std::unique_ptr<EncoderScaler> makeEncoderScalerOzuBased(OzuResourceManager& chip, u32 unit)
{
    return std::make_unique<EncoderScalerOzuBased>(chip, unit);
}

OzuCounterHandle useEncoderDivider(EncoderControl& encoder, Status& status)
{
    encoder.enableEncoder(0, status);
    return status.ok() ? static_cast<const EncoderScalerOzuBased*>(encoder.getEncoderScaler(0))->counter() : nullptr;
}
