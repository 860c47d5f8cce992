// Exported functions for camera attributes. Applications read and set them by name, and tools edit them by id.
#include <charconv>
#include <functional>
#include <limits>

#include "api/caller_text.h"
#include "api/camera_frame.h"
#include "grabix/camera_description.h"
#include "grabix/grabix.h"
#include "platform/text.h"

using namespace camerafile;

namespace {

using Numeric = CameraAttributeNumeric;
using List = CameraAttributeString;

// Formats a number like printf(), but with a decimal point in every locale.
std::string formatNumber(double number, std::chars_format format, int precision)
{
    // The longest text comes from the fixed format with 6 decimals. The largest double has 309
    // digits before the point, so with sign, point and decimals it takes 317 characters, and the
    // buffer has 308 + 32 = 340. A higher precision for fixed needs a larger buffer.
    char text[std::numeric_limits<double>::max_exponent10 + 32];
    // to_chars() writes no terminating zero, so the string is built from the range between the
    // start of the buffer and the returned end pointer.
    return {text, std::to_chars(text, std::end(text), number, format, precision).ptr};
}

// Assigns one data member of a numeric attribute, chosen by a member pointer. Field and Value are
// deduced separately, so the argument may have another type that converts on assignment, as the
// units text does. The value is stored as given: this helper compares it with no other field, and
// it doesn't look at pointers, so callers with a pointer check it first.
template <class Field, class Value>
i32 setField(u32 id, u32 attribute, Field Numeric::*field, Value value)
{
    return withObject<Numeric>(id, needsOpen, attribute, [&](Numeric& numeric) { numeric.*field = value; });
}

// `member` is a field, or a member function without parameters.
template <class Member, class Value>
i32 getField(u32 id, u32 attribute, Member member, Value* value)
{
    // Checked before the lookup, so a null pointer gives this error even if the ids are wrong too.
    if (!value) return GRABIX_ERROR_NULL_POINTER;
    // std::invoke() reads a data member and calls a member function with the same syntax. That
    // lets plain fields such as minimum share this helper with computed ones such as
    // getMultiplier().
    return withObject<Numeric>(id, anyState, attribute,
                               [&](Numeric& numeric) { *value = std::invoke(member, numeric); });
}

// Sets the current or the default value of a list attribute, depending on `field`. Both are kept
// as the name of a value, not as its id, and the name isn't looked up in list.values here.
i32 setName(u32 id, u32 attribute, std::string List::*field, const char* name)
{
    if (!name) return GRABIX_ERROR_NULL_POINTER;
    return withObject<List>(id, needsOpen, attribute, [&](List& list) { list.*field = name; });
}

// Counterpart of setName(). Only `length` is mandatory; `name` goes to returnText() unchecked,
// which other functions here also call with a null text to get just the length.
i32 getName(u32 id, u32 attribute, std::string List::*field, u32* length, char* name)
{
    if (!length) return GRABIX_ERROR_NULL_POINTER;
    return withObject<List>(id, anyState, attribute, [&](List& list) { returnText(list.*field, length, name); });
}

// Shared by both kinds of attributes: `create` points to the member function of the tree that
// makes the object and returns a reference to it. The new id is set to 0 before the creation, so
// the caller doesn't find an old id there if an exception interrupts it.
template <class Create>
i32 createAttribute(u32 id, Create create, const char* name, u32* newId)
{
    if (!name || !newId) return GRABIX_ERROR_NULL_POINTER;
    return withCamera(id, needsOpen, [&](UnitCamera& camera, Status&) {
        *newId = 0;
        *newId = (camera.attributes.*create)(name).getId();
    });
}

// Determines the kind from the dynamic type. The pointer form of dynamic_cast gives null instead
// of throwing when the type doesn't match. Whatever is neither numeric nor a list counts as a
// plain action list, so a new derived class needs its own test here.
u32 kindOf(const CameraActionList& object)
{
    if (dynamic_cast<const Numeric*>(&object)) return GRABIX_CAMERA_OBJECT_NUMERIC;
    return dynamic_cast<const List*>(&object) ? GRABIX_CAMERA_OBJECT_LIST : GRABIX_CAMERA_OBJECT_ACTIONS;
}

} // namespace

// ---- Values by name, converted from a number to a text or back if necessary ---------------------------------------

EXPORT int32_t imgGetCameraAttributeNumeric(uint32_t id, const char* name, double* value)
{
    if (!name || !value) return GRABIX_ERROR_NULL_POINTER;
    // The result is stored whether or not `status` reports a failure, so callers must look at the
    // return code before they use the value. imgGetCameraAttributeString() differs: it leaves the
    // buffer alone if both of its attempts fail.
    return withCamera(id, anyState,
                      [&](UnitCamera& camera, Status& status) { *value = camera.attributes.getNumeric(name, status); });
}

// Tries the attribute as a number first and then as a text, so an application can choose a list
// value whose name is a number. It needs the whole unit, not just the camera, because the setters
// of the tree take the unit as well.
EXPORT int32_t imgSetCameraAttributeNumeric(uint32_t id, const char* name, double value)
{
    if (!name) return GRABIX_ERROR_NULL_POINTER;
    return withUnit(id, [&](GrabixAcqUnit& unit, Status& status) {
        // Each attempt has its own status. A failed first attempt must not reach the caller when
        // the second one succeeds.
        Status asNumber, asText;
        cameraOf(unit).attributes.setNumeric(unit, name, value, asNumber);
        if (asNumber.ok()) return status.merge(asNumber);
        // The general format adds no trailing zeros: 8.0 becomes "8" and 2.5 becomes "2.5",
        // whereas the fixed format of the string getter would give "8.000000".
        cameraOf(unit).attributes.setString(unit, name, formatNumber(value, std::chars_format::general, 24), asText);
        // If both attempts fail, the caller gets the error of the numeric one, since that is the
        // type it asked for.
        status.merge(asText.ok() ? asText : asNumber);
    });
}

EXPORT int32_t imgGetCameraAttributeString(uint32_t id, const char* name, char* value, uint32_t size)
{
    if (!name || !value) return GRABIX_ERROR_NULL_POINTER;
    // The text comes first, so the name of a list value is returned exactly as it is stored. The
    // number is only formatted when the attribute has no text to give.
    return withCamera(id, anyState, [&](UnitCamera& camera, Status& status) {
        Status asText;
        const std::string text = camera.attributes.getString(name, asText);
        if (asText.ok()) {
            // Clears the whole buffer and not just the part behind the text, so `size` must not be
            // larger than the memory at `value`.
            std::fill_n(value, size, '\0');
            return copyTruncated(text, value, size);
        }
        // This attempt uses the caller's status directly, so if both fail, the numeric error is
        // the one reported.
        const double number = camera.attributes.getNumeric(name, status);
        // The number gets six decimals: 2.5 becomes "2.500000". A text that doesn't fit into
        // `size` is cut off.
        if (status.ok()) copyTruncated(formatNumber(number, std::chars_format::fixed, 6), value, size);
    });
}

EXPORT int32_t imgSetCameraAttributeString(uint32_t id, const char* name, const char* value)
{
    if (!name || !value) return GRABIX_ERROR_NULL_POINTER;
    // The reverse order of imgSetCameraAttributeNumeric(): "50" is first tried as a text, and only
    // if that fails it is parsed to 50.0 and set as a number. The error of the text attempt is
    // dropped, so after two failures the caller sees the numeric one.
    return withUnit(id, [&](GrabixAcqUnit& unit, Status& status) {
        Status asText;
        cameraOf(unit).attributes.setString(unit, name, value, asText);
        if (asText.ok()) return;
        // If the text isn't a number, this is NaN, which setNumeric() rejects.
        const double number = parseDouble(value, std::numeric_limits<double>::quiet_NaN());
        cameraOf(unit).attributes.setNumeric(unit, name, number, status);
    });
}

// ---- The tree of attributes ---------------------------------------------------------------------------------------

EXPORT int32_t grabixuCameraAttributeNumericCreate(uint32_t id, const char* name, uint32_t* newId)
{
    return createAttribute(id, &CameraAttributeTree::createNumeric, name, newId);
}

EXPORT int32_t grabixuCameraAttributeStringCreate(uint32_t id, const char* name, uint32_t* newId)
{
    return createAttribute(id, &CameraAttributeTree::createString, name, newId);
}

EXPORT int32_t grabixuConnectCameraAttributes(uint32_t id, uint32_t parent, uint32_t child, uint32_t value)
{
    // An id of 0 is refused here with the error for null pointers. `parent` and `child` are passed
    // to connect() without a check.
    if (value == 0) return GRABIX_ERROR_NULL_POINTER;
    return withCamera(id, needsOpen, [&](UnitCamera& camera, Status& status) {
        camera.attributes.connect(parent, child, value, status);
    });
}

EXPORT int32_t grabixuCameraAttributeCopy(uint32_t id, uint32_t attribute, uint32_t* newId)
{
    if (!newId) return GRABIX_ERROR_NULL_POINTER;
    // A failure of any kind ends up as the same error code, so the reason found by copyAttribute()
    // is lost to the caller.
    return withCamera(id, needsOpen, [&](UnitCamera& camera, Status& status) {
        *newId = 0;
        *newId = camera.attributes.copyAttribute(attribute, status);
        // Compatibility: this is the usual error for an unknown id (see findObject()).
        if (status.failed()) status.replace(GRABIX_ERROR_NULL_POINTER);
    });
}

EXPORT int32_t grabixuCameraAttributeDelete(uint32_t id, uint32_t attribute)
{
    return withCamera(id, needsOpen, [&](UnitCamera& camera, Status& status) {
        camera.attributes.deleteAttribute(attribute, status);
    });
}

// Assigns the name directly for any kind of object. Values of a list attribute also have
// grabixuCameraAttributeStringValueSetName(), which goes through setValueName() of the tree and so
// knows the attribute they belong to. The id 0 is refused here, although
// grabixuCameraAttributeGetInfo() accepts it.
EXPORT int32_t grabixuCameraAttributeSetName(uint32_t id, uint32_t object, const char* name)
{
    if (object == 0 || !name) return GRABIX_ERROR_NULL_POINTER;
    return withObject(id, needsOpen, object, [&](CameraActionList& list) { list.name = name; });
}

EXPORT int32_t grabixuCameraAttributeGetInfo(uint32_t id, uint32_t object, uint32_t* nameSize, char* name,
                                             uint32_t* kind)
{
    // Meant for two calls: the first with a null `name` to get the size, the second with a buffer
    // of that size. Either pointer may be null, but not both.
    if (!kind || (!name && !nameSize)) return GRABIX_ERROR_NULL_POINTER;
    return withObject(id, acceptsZero, object, [&](CameraActionList& list) {
        *kind = kindOf(list);
        returnText(list.name, nullptr, name);
        // The size includes the terminating zero, so a name with 4 characters gives 5. It is
        // written only if `name` is null; a call with both pointers leaves *nameSize unchanged.
        if (!name) *nameSize = static_cast<u32>(list.name.size() + 1);
    });
}

EXPORT int32_t grabixuCameraAttributeGetNumRoots(uint32_t id, uint32_t* count)
{
    if (!count) return GRABIX_ERROR_NULL_POINTER;
    return withCamera(id, anyState, [&](UnitCamera& camera, Status&) {
        *count = static_cast<u32>(camera.attributes.getRoots().size());
    });
}

// `ids` comes without a size, so it must have room for as many ids as
// grabixuCameraAttributeGetNumRoots() reports. Adding or removing roots between the two calls
// makes that count outdated.
EXPORT int32_t grabixuCameraAttributeGetRootIds(uint32_t id, uint32_t* ids)
{
    if (!ids) return GRABIX_ERROR_NULL_POINTER;
    return withCamera(id, anyState, [&](UnitCamera& camera, Status&) {
        returnIds(camera.attributes.getRoots(), &CameraActionList::getId, nullptr, ids);
    });
}

EXPORT int32_t grabixuCameraAttributeGetNumChildren(uint32_t id, uint32_t attribute, const char* valueName,
                                                    uint32_t* count)
{
    if (!valueName || !count) return GRABIX_ERROR_NULL_POINTER;
    return withCamera(id, anyState, [&](UnitCamera& camera, Status& status) {
        // A failure sets the count to 0xFFFFFFFF, which tells it apart from a value that has no
        // children and gives 0.
        const auto children = camera.attributes.getChildren(attribute, valueName, status);
        *count = status.ok() ? static_cast<u32>(children.size()) : 0xFFFFFFFF;
    });
}

// The buffer must have room for the count that grabixuCameraAttributeGetNumChildren() gives for
// the same attribute and the same value name, because the children depend on both.
EXPORT int32_t grabixuCameraAttributeGetChildrenIds(uint32_t id, uint32_t attribute, const char* valueName,
                                                    uint32_t* ids)
{
    if (!valueName || !ids) return GRABIX_ERROR_NULL_POINTER;
    return withCamera(id, anyState, [&](UnitCamera& camera, Status& status) {
        returnIds(camera.attributes.getChildren(attribute, valueName, status), &CameraActionList::getId, nullptr, ids);
    });
}

EXPORT int32_t grabixuCameraAttributeGetActionIds(uint32_t id, uint32_t owner, uint32_t* count, uint32_t* ids)
{
    if (!count) return GRABIX_ERROR_NULL_POINTER;
    // One function returns both the count and the ids here, unlike the pairs for roots and
    // children. Actions are read with the free function getId(), not with the member of
    // CameraActionList.
    return withObject(id, acceptsZero, owner,
                      [&](CameraActionList& list) { returnIds(list.actions, getId, count, ids); });
}

// ---- Numeric attributes -------------------------------------------------------------------------------------------

EXPORT int32_t grabixuCameraAttributeNumericSetCurrent(uint32_t id, uint32_t attribute, int32_t value)
{
    // Changes only the stored field. imgSetCameraAttributeNumeric() is the function that also
    // passes the unit to the setter.
    return setField(id, attribute, &Numeric::current, value);
}

EXPORT int32_t grabixuCameraAttributeNumericSetDefault(uint32_t id, uint32_t attribute, int32_t value)
{
    return setField(id, attribute, &Numeric::defaultValue, value);
}

EXPORT int32_t grabixuCameraAttributeNumericSetMin(uint32_t id, uint32_t attribute, int32_t value)
{
    return setField(id, attribute, &Numeric::minimum, value);
}

EXPORT int32_t grabixuCameraAttributeNumericSetMax(uint32_t id, uint32_t attribute, int32_t value)
{
    return setField(id, attribute, &Numeric::maximum, value);
}

EXPORT int32_t grabixuCameraAttributeNumericSetIncrement(uint32_t id, uint32_t attribute, uint32_t value)
{
    return setField(id, attribute, &Numeric::increment, value);
}

EXPORT int32_t grabixuCameraAttributeNumericSetPrecision(uint32_t id, uint32_t attribute, uint32_t value)
{
    return setField(id, attribute, &Numeric::precision, value);
}

EXPORT int32_t grabixuCameraAttributeNumericSetMultiplier(uint32_t id, uint32_t attribute, double value)
{
    // The multiplier and the offset are set through member functions, so setField(), which assigns
    // to a data member, can't be used for them.
    return withObject<Numeric>(id, needsOpen, attribute, [&](Numeric& numeric) { numeric.setMultiplier(value); });
}

EXPORT int32_t grabixuCameraAttributeNumericSetOffset(uint32_t id, uint32_t attribute, double value)
{
    return withObject<Numeric>(id, needsOpen, attribute, [&](Numeric& numeric) { numeric.setOffset(value); });
}

EXPORT int32_t grabixuCameraAttributeNumericSetOffsetFirst(uint32_t id, uint32_t attribute, uint8_t offsetFirst)
{
    // Any value except 0 counts as true, so 2 is stored as true and read back as 1.
    return withObject<Numeric>(id, anyState, attribute,
                               [&](Numeric& numeric) { numeric.offsetFirst = offsetFirst != 0; });
}

EXPORT int32_t grabixuCameraAttributeNumericSetUnits(uint32_t id, uint32_t attribute, const char* units)
{
    // setField() would assign the pointer unchecked, so null has to be stopped here.
    if (!units) return GRABIX_ERROR_NULL_POINTER;
    return setField(id, attribute, &Numeric::units, units);
}

EXPORT int32_t grabixuCameraAttributeNumericGetCurrent(uint32_t id, uint32_t attribute, int32_t* value)
{
    return getField(id, attribute, &Numeric::current, value);
}

EXPORT int32_t grabixuCameraAttributeNumericGetDefault(uint32_t id, uint32_t attribute, int32_t* value)
{
    return getField(id, attribute, &Numeric::defaultValue, value);
}

EXPORT int32_t grabixuCameraAttributeNumericGetMin(uint32_t id, uint32_t attribute, int32_t* value)
{
    return getField(id, attribute, &Numeric::minimum, value);
}

EXPORT int32_t grabixuCameraAttributeNumericGetMax(uint32_t id, uint32_t attribute, int32_t* value)
{
    return getField(id, attribute, &Numeric::maximum, value);
}

EXPORT int32_t grabixuCameraAttributeNumericGetIncrement(uint32_t id, uint32_t attribute, uint32_t* value)
{
    return getField(id, attribute, &Numeric::increment, value);
}

EXPORT int32_t grabixuCameraAttributeNumericGetPrecision(uint32_t id, uint32_t attribute, uint32_t* value)
{
    return getField(id, attribute, &Numeric::precision, value);
}

EXPORT int32_t grabixuCameraAttributeNumericGetMultiplier(uint32_t id, uint32_t attribute, double* value)
{
    // A member function instead of a field; getField() calls it through std::invoke().
    return getField(id, attribute, &Numeric::getMultiplier, value);
}

EXPORT int32_t grabixuCameraAttributeNumericGetOffset(uint32_t id, uint32_t attribute, double* value)
{
    return getField(id, attribute, &Numeric::getOffset, value);
}

EXPORT int32_t grabixuCameraAttributeNumericGetOffsetFirst(uint32_t id, uint32_t attribute, uint8_t* offsetFirst)
{
    return getField(id, attribute, &Numeric::offsetFirst, offsetFirst);
}

EXPORT int32_t grabixuCameraAttributeNumericGetIncrementEx(uint32_t id, uint32_t attribute, uint32_t* increment,
                                                           double* displayed)
{
    // Only the raw increment is mandatory. `displayed` may be null if the caller doesn't need the
    // converted number.
    if (!increment) return GRABIX_ERROR_NULL_POINTER;
    return withObject<Numeric>(id, anyState, attribute, [&](Numeric& numeric) {
        *increment = numeric.increment;
        // The increment is stored unsigned, but the conversion takes a signed raw value, hence the
        // cast.
        if (displayed) *displayed = numeric.getDisplayedValue(static_cast<i32>(numeric.increment));
    });
}

EXPORT int32_t grabixuCameraAttributeNumericGetUnitsSize(uint32_t id, uint32_t attribute, uint32_t* length)
{
    if (!length) return GRABIX_ERROR_NULL_POINTER;
    return withObject<Numeric>(id, anyState, attribute,
                               [&](Numeric& numeric) { returnText(numeric.units, length, nullptr); });
}

// No size is passed, so the caller has to provide enough room, based on
// grabixuCameraAttributeNumericGetUnitsSize().
EXPORT int32_t grabixuCameraAttributeNumericGetUnits(uint32_t id, uint32_t attribute, char* units)
{
    if (!units) return GRABIX_ERROR_NULL_POINTER;
    return withObject<Numeric>(id, anyState, attribute,
                               [&](Numeric& numeric) { returnText(numeric.units, nullptr, units); });
}

EXPORT int32_t grabixuCameraAttributeNumericGetFormattedValue(uint32_t id, uint32_t attribute, int32_t raw,
                                                              double* displayed)
{
    if (!displayed) return GRABIX_ERROR_NULL_POINTER;
    // Converts the number passed in, not the current value of the attribute, and changes nothing.
    // That lets a tool show limits or candidates before it sets them.
    return withObject<Numeric>(id, anyState, attribute,
                               [&](Numeric& numeric) { *displayed = numeric.getDisplayedValue(raw); });
}

EXPORT int32_t grabixuCameraAttributeNumericGetUnformattedValue(uint32_t id, uint32_t attribute, double displayed,
                                                                int32_t* raw)
{
    if (!raw) return GRABIX_ERROR_NULL_POINTER;
    // The opposite direction of grabixuCameraAttributeNumericGetFormattedValue(): from the
    // displayed number to the raw integer. The result isn't tested here;
    // grabixuCameraAttributeNumericGetUnformattedValueIsValid() is the separate check for it.
    return withObject<Numeric>(id, anyState, attribute,
                               [&](Numeric& numeric) { *raw = numeric.getRawValue(displayed); });
}

EXPORT int32_t grabixuCameraAttributeNumericGetUnformattedValueIsValid(uint32_t id, uint32_t attribute, int32_t raw,
                                                                       uint8_t* isValid)
{
    if (!isValid) return GRABIX_ERROR_NULL_POINTER;
    return withObject<Numeric>(id, anyState, attribute,
                               [&](Numeric& numeric) { *isValid = numeric.isUnformattedValueValid(raw); });
}

// ---- List attributes ----------------------------------------------------------------------------------------------

EXPORT int32_t grabixuCameraAttributeStringCreateValue(uint32_t id, uint32_t attribute, const char* name,
                                                       uint32_t* newId)
{
    if (!name || !newId) return GRABIX_ERROR_NULL_POINTER;
    // Like createAttribute(), but the new object belongs to a list attribute instead of the tree,
    // so it needs the lookup of that attribute first. The id is likewise cleared before the
    // creation.
    return withObject<List>(id, needsOpen, attribute, [&](List& list) {
        *newId = 0;
        *newId = list.createValue(name).getId();
    });
}

// Compatibility: always fails, because every object with an id already has an owner, and can't get a second one.
EXPORT int32_t grabixuCameraAttributeStringValueAdd(uint32_t id, uint32_t attribute, const uint32_t* value)
{
    // The pointer is only compared with null; the id behind it isn't read.
    if (!value) return GRABIX_ERROR_NULL_POINTER;
    return withObject<List>(id, needsOpen, attribute,
                            [](List&, Status& status) { status.fail(GRABIX_ERROR_NULL_POINTER); });
}

EXPORT int32_t grabixuCameraAttributeStringValueSetName(uint32_t id, uint32_t attribute, uint32_t value,
                                                        const char* name)
{
    if (!name) return GRABIX_ERROR_NULL_POINTER;
    return withCamera(id, needsOpen, [&](UnitCamera& camera, Status& status) {
        // Only the check matters here, so the result isn't kept: `attribute` must be a list before
        // its value can be renamed. setValueName() takes the id of the attribute, but the value as
        // an object, which the next lookup provides. Each lookup reports its own failure in
        // `status`.
        if (!findObject<List>(camera, attribute, needsOpen, status)) return;
        if (CameraActionList* list = findObject(camera, value, needsOpen, status))
            camera.attributes.setValueName(attribute, *list, name, status);
    });
}

EXPORT int32_t grabixuCameraAttributeStringDeleteValue(uint32_t id, uint32_t attribute, uint32_t value)
{
    return withCamera(id, needsOpen, [&](UnitCamera& camera, Status& status) {
        // Compatibility: this error doesn't fit the reason, but applications may depend on it.
        if (attribute == 0) return status.fail(GRABIX_ERROR_NOT_FOR_64_BIT);
        // The test for 0 has to stay in front of this lookup, which would otherwise decide which
        // error the caller gets.
        if (List* list = findObject<List>(camera, attribute, needsOpen, status)) list->deleteValue(value);
    });
}

EXPORT int32_t grabixuCameraAttributeStringSetCurrent(uint32_t id, uint32_t attribute, const char* valueName)
{
    return setName(id, attribute, &List::current, valueName);
}

EXPORT int32_t grabixuCameraAttributeStringSetDefault(uint32_t id, uint32_t attribute, const char* valueName)
{
    return setName(id, attribute, &List::defaultValue, valueName);
}

EXPORT int32_t grabixuCameraAttributeStringGetCurrent(uint32_t id, uint32_t attribute, uint32_t* length,
                                                      char* valueName)
{
    return getName(id, attribute, &List::current, length, valueName);
}

EXPORT int32_t grabixuCameraAttributeStringGetDefault(uint32_t id, uint32_t attribute, uint32_t* length,
                                                      char* valueName)
{
    return getName(id, attribute, &List::defaultValue, length, valueName);
}

EXPORT int32_t grabixuCameraAttributeGetNumValues(uint32_t id, uint32_t attribute, uint32_t* count)
{
    if (!count) return GRABIX_ERROR_NULL_POINTER;
    return withObject(id, anyState, attribute, [&](CameraActionList& object, Status& status) {
        // Plain action lists have no values and are an error, and *count stays unchanged. A
        // numeric attribute is accepted and gives 0, so a tool can ask any attribute without
        // checking its kind: a list with 3 values gives 3, a number gives 0.
        if (kindOf(object) == GRABIX_CAMERA_OBJECT_ACTIONS) return status.fail(GRABIX_ERROR_NULL_POINTER);
        const List* list = dynamic_cast<List*>(&object);
        *count = list ? static_cast<u32>(list->values.size()) : 0;
    });
}

EXPORT int32_t grabixuCameraAttributeGetValueIds(uint32_t id, uint32_t attribute, uint32_t* ids)
{
    if (!ids) return GRABIX_ERROR_NULL_POINTER;
    // Asks for a list attribute only, whereas grabixuCameraAttributeGetNumValues() accepts numeric
    // ones too. Callers should skip this call when the count is 0, and otherwise provide room for
    // that many ids.
    return withObject<List>(id, anyState, attribute,
                            [&](List& list) { returnIds(list.values, &CameraActionList::getId, nullptr, ids); });
}
