// The attributes of a camera, such as its gain. Applications read and set them by name. While an attribute is active,
// its own actions run, and so do those of its current value. Case doesn't matter in the names of attributes and values.
#pragma once

#include "camerafile/description/action_list.h"

namespace camerafile {

// A numeric attribute. The camera receives the raw value, which is a whole number. Users see the displayed value, which
// is calculated from the raw value with a multiplier and an offset.
class CameraAttributeNumeric final : public CameraActionList {
public:
    using CameraActionList::CameraActionList;

    // These are raw values. Only setValue() checks that a new value is within the limits.
    i32 current = 0;
    i32 defaultValue = 0;
    i32 minimum = 0;
    i32 maximum = 0;
    u32 increment = 0; // a valid value is a multiple of this; 0 allows all values

    u32 precision = 0; // decimal places of the displayed value
    std::string units;
    bool offsetFirst = false; // displayed = (raw + offset) * multiplier, and not raw * multiplier + offset

    // The first call to one of these functions also sets `offsetFirst`: what is set first is applied first.
    void setMultiplier(double multiplier);
    void setOffset(double offset);
    double getMultiplier() const { return multiplier_; }
    double getOffset() const { return offset_; }

    double getDisplayedValue(i32 raw) const;
    double getDisplayedCurrent() const { return getDisplayedValue(current); }
    i32 getRawValue(double displayed) const; // the nearest raw value, even if it isn't valid
    bool isUnformattedValueValid(i32 raw) const;

    // Rounds the displayed value to the precision, and stores the raw value for it. Fails with
    // GRABIX_ERROR_BAD_CAMERA_ATTRIBUTE_VALUE if the raw value isn't valid.
    void setValue(double displayed, Status& status);

private:
    double unscale(double displayed) const;

    double multiplier_ = 0;
    double offset_ = 0;
    bool orderFixed_ = false;
};

// A list attribute, which has named values. Each value has the actions that set the camera to it.
class CameraAttributeString final : public CameraActionList {
public:
    using CameraActionList::CameraActionList;

    // These are names of values, but the list needn't contain values with these names.
    std::string current;
    std::string defaultValue;

    std::vector<CameraActionList> values;

    // Adds a value at the end. The reference is valid until `values` changes.
    CameraActionList& createValue(std::string name) { return values.emplace_back(std::move(name)); }
    CameraActionList* findValue(u32 id);
    void deleteValue(u32 id);
};

} // namespace camerafile
