// A section of a camera file: the settings, triggers and taps for a camera on certain board types. An interface action
// also contains such a section. Functions that get a unit require that the caller holds its board.
#pragma once

#include <map>
#include <string_view>
#include <vector>

#include "attributes/tap_attributes.h"
#include "camerafile/description/attribute_binder.h"
#include "device/signals/acquisition_triggers.h"

namespace camerafile {

// Selects board types by their type code: all bits that are set in `mask` must be the same as in `value`. {0, 0}
// selects all board types.
struct InterfaceTypeKey {
    u32 value = 0;
    u32 mask = 0;

    static constexpr InterfaceTypeKey exactly(u32 typeCode) { return {typeCode, 0xFFFFFFFF}; }

    constexpr bool serves(u32 typeCode) const { return (typeCode & mask) == (value & mask); }

    // Returns whether each key selects the `value` of the other one.
    constexpr bool matches(const InterfaceTypeKey& other) const { return serves(other.value) && other.serves(value); }
    friend constexpr bool operator==(const InterfaceTypeKey&, const InterfaceTypeKey&) = default;
};

// Convert a key from and to its text in a camera file. The text has four characters, each a digit, or an x for any
// digit. Both functions fail with GRABIX_ERROR_CAMERA_FILE_WRONG_INTERFACE if the text is invalid, or if the key can't
// be written in this form.
InterfaceTypeKey parseInterfaceTypeKey(std::string_view text, Status& status);
std::string formatInterfaceTypeKey(const InterfaceTypeKey& key, Status& status);

// The part of the image that a tap delivers. The codes from tapQuadHorizontal1 to tapOctHorizontal8 also tell the first
// data lane of the tap. Each name that ends in 1 stands for lane 0, and the codes after it for the next lanes: 12 is
// lane 1 of the series that begins with tapQuadHorizontal1.
enum TapCode : u32 {
    tapUnused = 0,
    tapNormal = 1,
    tapAdjacent = 2,
    tapHalfTop = 3,
    tapHalfBottom = 4,
    tapHalfLeft = 5,
    tapHalfRight = 6,
    tapQuadTopLeft = 7,
    tapQuadTopRight = 8,
    tapQuadBottomLeft = 9,
    tapQuadBottomRight = 10,
    tapQuadHorizontal1 = 11,
    tapQuadVertical1 = 15,
    tapOctHorizontal1 = 19,
    tapOctHorizontal8 = 26,
    // Compatibility: camera files may contain this code, but if tap 0 has it, the layout is Normal.
    tapQuadSplitAdjacent = 432,
};

using TriggerEntry = TriggerSettings;

class InterfaceInfo {
public:
    explicit InterfaceInfo(InterfaceTypeKey key = {}) : key(key) {}

    InterfaceTypeKey key;
    std::array<u32, maxTaps> tapCodes{}; // a TapCode for each tap
    bool stacked = false;                // the taps send alternating lines

    // Values that were read from the file, but aren't applied to a unit. They are kept for writing the same statements
    // again. The keys are the keywords of the statements, and must be string literals. A block has the value 1.
    std::map<std::string_view, u32> fileOnlyValues;

    bool servesBoardType(u32 typeCode) const { return key.serves(typeCode); }
    u32 countTaps() const;

    // ---- Settings: at most one for each attribute, applied in the order in which they were added ------------------
    const std::vector<AttributeBinder>& binders() const { return binders_; }
    const AttributeBinder* findBinder(u32 id) const;
    bool hasBinder(u32 id) const { return findBinder(id) != nullptr; }
    void removeBinder(u32 id);
    void setToZero(AttributeValueType type, u32 id) { setValue(id, zeroValue(type)); }

    void setValue(u32 id, AttributeValue value);
    void setValueU32(u32 id, u32 value) { setValue(id, value); }
    void setValueDouble(u32 id, double value) { setValue(id, value); }
    void setValueBool32(u32 id, Bool32 value) { setValue(id, value); }
    void setValueRect(u32 id, const Rect& value) { setValue(id, value); }
    void setValueString(u32 id, std::string value) { setValue(id, std::move(value)); }
    void setValueVector64(u32 id, const LinesVector& value) { setValue(id, value); }

    // Both functions treat a value of another type as missing. findValue() then returns nullptr. getValue() returns
    // zero and fails with GRABIX_ERROR_INVALID_ATTRIBUTE.
    template <class T>
    const T* findValue(u32 id) const
    {
        const AttributeBinder* binder = findBinder(id);
        return binder ? std::get_if<T>(&binder->getValue()) : nullptr;
    }
    template <class T>
    T getValue(u32 id, Status& status) const
    {
        if (const T* value = findValue<T>(id)) return *value;
        status.fail(GRABIX_ERROR_INVALID_ATTRIBUTE);
        return {};
    }
    std::string getValueString(u32 id, Status& status) const { return getValue<std::string>(id, status); }
    LinesVector getValueVector64(u32 id, Status& status) const { return getValue<LinesVector>(id, status); }
    bool isTrue(u32 id) const; // false if there is no such value

    // For exported functions. `position` counts the settings from 0, and `buffer` must have the size of the value's
    // type. Both functions fail with GRABIX_ERROR_NULL_POINTER if there is no setting at this position.
    // getBinderValue() also fails for a string, because the caller can't know its size.
    u32 getBinderId(u32 position, Status& status) const;
    void getBinderValue(u32 position, void* buffer, Status& status) const;

    // ---- Triggers -------------------------------------------------------------------------------------------------
    const std::vector<TriggerEntry>& triggers() const { return triggers_; }

    // Adds a trigger. It replaces the first one with the same line or the same action.
    void addTrigger(const TriggerEntry& trigger);

    // Adds those settings and `fileOnlyValues` of `other` that this section doesn't have. If `other` has tap codes,
    // they replace those of this section. The triggers of `other` and its `stacked` are ignored.
    void merge(const InterfaceInfo& other);

    // ---- To and from a unit ---------------------------------------------------------------------------------------
    // Applies all settings, even if some of them fail, and reports the first error. The triggers are only applied if
    // there was no error.
    void applyToAcqUnit(GrabixAcqUnit& unit, Status& status) const;
    void captureFromAcqUnit(GrabixAcqUnit& unit, Status& status); // attributes that can't be read become 0
    void bindAllAttributes(const GrabixAcqUnit& unit);            // adds a setting with the value 0 for each attribute

private:
    AttributeBinder* findBinderToChange(u32 id);
    const AttributeBinder* binderAt(u32 position, Status& status) const;

    // interface_info_taps.cpp
    void captureTaps(const GrabixAcqUnit& unit, Status& status);
    void applyTapGeometry(GrabixAcqUnit& unit, Status& status) const;

    std::vector<AttributeBinder> binders_;
    std::vector<TriggerEntry> triggers_;
};

} // namespace camerafile
