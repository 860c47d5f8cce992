#include "camerafile/description/camera_attribute.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>

namespace camerafile {

namespace {

constexpr double lowestRaw = std::numeric_limits<i32>::min(), highestRaw = std::numeric_limits<i32>::max();

} // namespace

void CameraAttributeNumeric::setMultiplier(double multiplier)
{
    multiplier_ = multiplier;
    if (!std::exchange(orderFixed_, true)) offsetFirst = false;
}

void CameraAttributeNumeric::setOffset(double offset)
{
    offset_ = offset;
    if (!std::exchange(orderFixed_, true)) offsetFirst = true;
}

double CameraAttributeNumeric::getDisplayedValue(i32 raw) const
{
    return offsetFirst ? (raw + offset_) * multiplier_ : raw * multiplier_ + offset_;
}

// Returns the raw value for a displayed value. The result may exceed an i32, and is infinite or NaN if the multiplier
// is 0.
double CameraAttributeNumeric::unscale(double displayed) const
{
    return std::floor((offsetFirst ? displayed / multiplier_ - offset_ : (displayed - offset_) / multiplier_) + 0.5);
}

i32 CameraAttributeNumeric::getRawValue(double displayed) const
{
    const double raw = unscale(displayed);
    return std::isnan(raw) ? 0 : static_cast<i32>(std::clamp(raw, lowestRaw, highestRaw));
}

bool CameraAttributeNumeric::isUnformattedValueValid(i32 raw) const
{
    return raw >= minimum && raw <= maximum && (increment == 0 || i64{raw} % increment == 0);
}

void CameraAttributeNumeric::setValue(double displayed, Status& status)
{
    const double places = precision;
    const double raw = unscale(std::floor(std::pow(10.0, places) * displayed + 0.5) * std::pow(10.0, -places));
    if (raw >= lowestRaw && raw <= highestRaw && isUnformattedValueValid(static_cast<i32>(raw)))
        current = static_cast<i32>(raw);
    else
        status.fail(GRABIX_ERROR_BAD_CAMERA_ATTRIBUTE_VALUE);
}

// Searches from the end, because the value is usually the last one while a file is read.
CameraActionList* CameraAttributeString::findValue(u32 id)
{
    const auto found = std::find_if(values.rbegin(), values.rend(), [&](auto& value) { return value.getId() == id; });
    return found == values.rend() ? nullptr : &*found;
}

void CameraAttributeString::deleteValue(u32 id)
{
    std::erase_if(values, [&](const CameraActionList& value) { return value.getId() == id; });
}

} // namespace camerafile
