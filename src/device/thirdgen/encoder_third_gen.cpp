#include "device/thirdgen/encoder_third_gen.h"

#include "runtime/kernel_channel.h"

namespace {

class EncoderCounterThirdGen final : public EncoderCounter {
public:
    explicit EncoderCounterThirdGen(u32 device) : device_(device) { settings.filter = true; }

    void applyConfiguration(Status& status) override
    {
        send({.command = EncoderCommand::start,
              .phaseAPolarity = settings.phaseAPolarity,
              .phaseBPolarity = settings.phaseBPolarity,
              .filter = settings.filter,
              .countingMode = settings.countingMode},
             status);
    }
    void resetPosition(Status& status) override { send({.command = EncoderCommand::resetPosition}, status); }
    u64 readPosition(Status& status) override { return send({.command = EncoderCommand::readPosition}, status); }

    void setPhaseAPolarity(u32 value, Status& status) override
    {
        send({.command = EncoderCommand::phaseAPolarity, .phaseAPolarity = value}, status);
    }
    void setPhaseBPolarity(u32 value, Status& status) override
    {
        send({.command = EncoderCommand::phaseBPolarity, .phaseBPolarity = value}, status);
    }
    void setFilter(bool value, Status& status) override
    {
        send({.command = EncoderCommand::filter, .filter = value}, status);
    }
    void setCountingMode(u32 value, Status& status) override
    {
        send({.command = EncoderCommand::countingMode, .countingMode = value}, status);
    }

private:
    u64 send(EncoderBlock block, Status& status) const
    {
        kernelEncoderCounter(device_, &block, status);
        return block.position;
    }

    const u32 device_;
};

class EncoderScalerThirdGen final : public EncoderScaler {
public:
    EncoderScalerThirdGen(u32 device, u32 unit) : EncoderScaler(unit), device_(device) {}

    void apply(Status& status) override { send(EncoderCommand::programScaler, divideFactor, status); }
    void release(Status&) override {}
    void reset(Status& status) override { send(EncoderCommand::resetScaler, 0, status); }
    void setDivideFactor(u32 factor, Status& status) override { send(EncoderCommand::divideFactor, factor, status); }

private:
    void send(EncoderCommand command, u32 factor, Status& status) const
    {
        EncoderBlock block{.command = command, .divideFactor = factor, .channel = unit};
        kernelEncoderCounter(device_, &block, status);
    }

    const u32 device_;
};

} // namespace

std::unique_ptr<EncoderCounter> makeEncoderCounterThirdGen(u32 device)
{
    return std::make_unique<EncoderCounterThirdGen>(device);
}

std::unique_ptr<EncoderScaler> makeEncoderScalerThirdGen(u32 device, u32 unit)
{
    return std::make_unique<EncoderScalerThirdGen>(device, unit);
}
