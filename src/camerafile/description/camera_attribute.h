// The properties of a camera that applications read and set by name, such as its gain. An attribute's own actions run
// whatever its value is. Names of attributes and of values are compared without regard to case.
#pragma once

#include "camerafile/description/action_list.h"

namespace camerafile {

// The camera gets a whole number, the raw value; the user sees it scaled.
class CameraAttributeNumeric final : public CameraActionList {
public:
    using CameraActionList::CameraActionList;

    // Raw values. Only setValue holds a value against the limits.
    i32 current = 0;
    i32 defaultValue = 0;
    i32 minimum = 0;
    i32 maximum = 0;
    u32 increment = 0; // 0 allows every value

    u32 precision = 0; // decimal places of the displayed value
    std::string units;
    bool offsetFirst = false; // (raw + offset) * multiplier, and not raw * multiplier + offset

    // The one that is set first is applied first.
    void setMultiplier(double multiplier);
    void setOffset(double offset);
    double getMultiplier() const { return multiplier_; }
    double getOffset() const { return offset_; }

    double getFormattedValue(i32 raw) const;
    double getFormattedCurrent() const { return getFormattedValue(current); }
    i32 getUnformattedValue(double displayed) const; // the nearest raw value
    bool isUnformattedValueValid(i32 raw) const;

    // Rounds to the precision. What isn't valid then is GRABIX_ERROR_BAD_CAMERA_ATTRIBUTE_VALUE.
    void setValue(double displayed, Status& status);

private:
    double unscale(double displayed) const;

    double multiplier_ = 0;
    double offset_ = 0;
    bool orderFixed_ = false;
};

// A choice among named values, each with the actions that select it.
class CameraAttributeString final : public CameraActionList {
public:
    using CameraActionList::CameraActionList;

    // Names, which needn't be those of values.
    std::string current;
    std::string defaultValue;

    std::vector<CameraActionList> values;

    // Behind the others. The reference lasts until the values change again.
    CameraActionList& createValue(std::string name) { return values.emplace_back(std::move(name)); }
    CameraActionList* findValue(u32 id);
    void deleteValue(u32 id);
};

} // namespace camerafile
