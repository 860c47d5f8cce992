#include "device/signals/encoder_control.h"

EncoderControl::~EncoderControl()
{
    for (u32 unit = 0; unit < scalers_.size(); ++unit) {
        Status ignored;
        stopScaler(unit, ignored);
    }
}

void EncoderControl::setEncoderScaler(std::unique_ptr<EncoderScaler> scaler, Status& status)
{
    if (status.failed()) return;
    if (scaler->unit >= scalers_.size()) return status.fail(GRABIX_ERROR_NO_ENCODER);
    scalers_[scaler->unit] = std::move(scaler);
}

void EncoderControl::removeEncoderScaler(u32 unit)
{
    if (unit >= scalers_.size()) return;
    Status ignored;
    stopScaler(unit, ignored);
    scalers_[unit] = nullptr;
}

bool EncoderControl::hasEncoder(u32 unit) const
{
    return counter_ && unit < scalers_.size() && scalers_[unit] && isSupported_();
}

bool EncoderControl::checkPresent(u32 unit, Status& status) const
{
    if (hasEncoder(unit)) return true;
    status.fail(GRABIX_ERROR_NO_ENCODER);
    return false;
}

void EncoderControl::enableEncoder(u32 unit, Status& status)
{
    if (status.failed() || !checkPresent(unit, status) || enabled_[unit]) return;
    if (!isCounting()) counter_->applyConfiguration(status);
    if (status.failed()) return;
    scalers_[unit]->apply(status);
    enabled_[unit] = status.ok();
}

void EncoderControl::disableEncoder(u32 unit, Status& status)
{
    if (checkPresent(unit, status)) stopScaler(unit, status);
}

void EncoderControl::stopScaler(u32 unit, Status& status)
{
    if (!enabled_[unit]) return;
    enabled_[unit] = false;
    Status own; // the scaler must stop even after an earlier error
    scalers_[unit]->release(own);
    status.merge(own);
}

bool EncoderControl::getEncoderEnable(u32 unit, Status& status) const
{
    return checkPresent(unit, status) && enabled_[unit];
}

u32 EncoderControl::getPhaseAPolarity(u32 unit, Status& status) const
{
    return checkPresent(unit, status) ? counter_->settings.phaseAPolarity : 1;
}

u32 EncoderControl::getPhaseBPolarity(u32 unit, Status& status) const
{
    return checkPresent(unit, status) ? counter_->settings.phaseBPolarity : 1;
}

bool EncoderControl::getFilter(u32 unit, Status& status) const
{
    return checkPresent(unit, status) && counter_->settings.filter;
}

u32 EncoderControl::getCountingMode(u32 unit, Status& status) const
{
    return checkPresent(unit, status) ? counter_->settings.countingMode : 0;
}

u32 EncoderControl::getDivideFactor(u32 unit, Status& status) const
{
    return checkPresent(unit, status) ? scalers_[unit]->divideFactor : 1;
}

template <class Value>
void EncoderControl::changeCounterSetting(u32 unit, Value value, Value EncoderCounter::Settings::*setting,
                                          bool (EncoderCounter::*isValid)(Value) const,
                                          void (EncoderCounter::*send)(Value, Status&), i32 error, Status& status)
{
    if (status.failed() || !checkPresent(unit, status)) return;
    if (!(*counter_.*isValid)(value)) return status.fail(error);
    Value& stored = counter_->settings.*setting;
    if (isCounting() && value != stored) (*counter_.*send)(value, status);
    if (status.ok()) stored = value;
}

void EncoderControl::setPhaseAPolarity(u32 unit, u32 value, Status& status)
{
    changeCounterSetting(unit, value, &EncoderCounter::Settings::phaseAPolarity, &EncoderCounter::isPhaseAPolarityValid,
                         &EncoderCounter::setPhaseAPolarity, GRABIX_ERROR_BAD_ENCODER_POLARITY, status);
}

void EncoderControl::setPhaseBPolarity(u32 unit, u32 value, Status& status)
{
    changeCounterSetting(unit, value, &EncoderCounter::Settings::phaseBPolarity, &EncoderCounter::isPhaseBPolarityValid,
                         &EncoderCounter::setPhaseBPolarity, GRABIX_ERROR_BAD_ENCODER_POLARITY, status);
}

void EncoderControl::setFilter(u32 unit, bool value, Status& status)
{
    changeCounterSetting(unit, value, &EncoderCounter::Settings::filter, &EncoderCounter::isFilterValid,
                         &EncoderCounter::setFilter, GRABIX_ERROR_BAD_ENCODER_FILTER, status);
}

void EncoderControl::setCountingMode(u32 unit, u32 value, Status& status)
{
    changeCounterSetting(unit, value, &EncoderCounter::Settings::countingMode, &EncoderCounter::isCountingModeValid,
                         &EncoderCounter::setCountingMode, GRABIX_ERROR_NOT_SUPPORTED, status);
}

void EncoderControl::setDivideFactor(u32 unit, u32 factor, Status& status)
{
    if (status.failed() || !checkPresent(unit, status)) return;
    EncoderScaler& scaler = *scalers_[unit];
    if (!scaler.isDivideFactorValid(factor)) return status.fail(GRABIX_ERROR_BAD_ENCODER_DIVIDE_FACTOR);
    if (enabled_[unit] && factor != scaler.divideFactor) scaler.setDivideFactor(factor, status);
    if (status.ok()) scaler.divideFactor = factor;
}

void EncoderControl::resetPosition(u32 unit, Status& status)
{
    if (!checkPresent(unit, status) || !isCounting()) return;
    counter_->resetPosition(status);
    if (enabled_[unit]) scalers_[unit]->reset(status);
}

u64 EncoderControl::getPosition(u32 unit, Status& status)
{
    if (!checkPresent(unit, status)) return 0;
    if (!counter_->supportsPosition()) {
        status.fail(GRABIX_ERROR_NO_ENCODER_POSITION);
        return 0;
    }
    enableEncoder(unit, status);
    return isCounting() ? counter_->readPosition(status) : 0;
}

KernelSource EncoderControl::useScaledEncoder(u32 unit, Status& status)
{
    enableEncoder(unit, status);
    return {encoderSource, unit != 0};
}
