// A section of a camera file: the settings, triggers and taps that a camera needs on one group of board types. An
// interface action holds one too. It is a plain value; whoever moves it to or from a unit holds the board.
#pragma once

#include <map>
#include <string_view>
#include <vector>

#include "attributes/tap_attributes.h"
#include "camerafile/description/attribute_binder.h"
#include "device/signals/acquisition_triggers.h"

namespace camerafile {

// The board types whose codes agree with the value in the bits of the mask. {0, 0} serves them all.
struct InterfaceTypeKey {
    u32 value = 0;
    u32 mask = 0;

    static constexpr InterfaceTypeKey exactly(u32 typeCode) { return {typeCode, 0xFFFFFFFF}; }

    constexpr bool serves(u32 typeCode) const { return (typeCode & mask) == (value & mask); }
    constexpr bool matches(const InterfaceTypeKey& other) const { return serves(other.value) && other.serves(value); }
    friend constexpr bool operator==(const InterfaceTypeKey&, const InterfaceTypeKey&) = default;
};

// Four characters, each a digit or an x for any. Other texts, and keys that have no such text, are
// GRABIX_ERROR_CAMERA_FILE_WRONG_INTERFACE.
InterfaceTypeKey parseInterfaceTypeKey(std::string_view text, Status& status);
std::string formatInterfaceTypeKey(const InterfaceTypeKey& key, Status& status);

// Where a tap lies. The codes that end in 1 begin a series, which counts the tap's first data lane.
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
    tapQuadSplitAdjacent = 432, // has a word in the language, but no geometry
};

using TriggerEntry = TriggerSettings;

class InterfaceInfo {
public:
    explicit InterfaceInfo(InterfaceTypeKey key = {}) : key(key) {}

    InterfaceTypeKey key;
    std::array<u32, maxTaps> tapCodes{};
    bool stacked = false;

    // What a file said that no setting shows, by the language's keyword. No unit is told; it is only written back.
    std::map<std::string_view, u32> remarks;

    bool servesBoardType(u32 typeCode) const { return key.serves(typeCode); }
    u32 countTaps() const;

    // ---- Settings: one for each id, in the order in which they came and are applied -------------------------------
    const std::vector<AttributeBinder>& binders() const { return binders_; }
    const AttributeBinder* findBinder(u32 id) const;
    bool hasBinder(u32 id) const { return findBinder(id) != nullptr; }
    void removeBinder(u32 id);
    void resetBinder(AttributeValueType type, u32 id) { setValue(id, zeroValue(type)); }

    void setValue(u32 id, AttributeValue value);
    void setValueU32(u32 id, u32 value) { setValue(id, value); }
    void setValueDouble(u32 id, double value) { setValue(id, value); }
    void setValueBool32(u32 id, Bool32 value) { setValue(id, value); }
    void setValueRect(u32 id, const Rect& value) { setValue(id, value); }
    void setValueString(u32 id, std::string value) { setValue(id, std::move(value)); }
    void setValueVector64(u32 id, const LinesVector& value) { setValue(id, value); }

    // A value of another type counts as absent: none, or zero with GRABIX_ERROR_INVALID_ATTRIBUTE.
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
    bool isTrue(u32 id) const; // it has that truth value

    // For applications, whose buffer must have the size of the value's type. A position past the end is
    // GRABIX_ERROR_NULL_POINTER, and so is a string, whose size they can't know.
    u32 getBinderId(u32 position, Status& status) const;
    void getBinderValue(u32 position, void* buffer, Status& status) const;

    // ---- Triggers -------------------------------------------------------------------------------------------------
    const std::vector<TriggerEntry>& triggers() const { return triggers_; }
    void addTrigger(const TriggerEntry& trigger); // in the place of the first on that line or with that action

    // Takes the settings and remarks that this section lacks, and the tap codes if the other has any.
    void merge(const InterfaceInfo& other);

    // ---- To and from a unit ---------------------------------------------------------------------------------------
    // Every setting is tried, and the first error is reported.
    void applyToAcqUnit(GrabixAcqUnit& unit, Status& status) const;
    void captureFromAcqUnit(GrabixAcqUnit& unit, Status& status); // an attribute that can't be read gives zero
    void bindAllAttributes(const GrabixAcqUnit& unit);            // each with the value zero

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
