// What all functions for camera descriptions have in common: their errors for a null pointer, a closed interface, a
// wrong state, and an id of another kind.
#include <functional>
#include <map>

#include "tests/support/camera_test.h"

namespace {

// The objects whose ids a function expects after the id of the interface.
enum class Subject {
    none,
    link, // a list attribute, an attribute that depends on it, and the value that activates the latter
    anyAttribute,
    attributeOrValue,
    numeric,
    list, // a list attribute and one of its values
    // The following kinds are actions. The id of the attribute or value that owns the action comes first.
    anyAction,
    clock,
    interface,
    pattern,
    serial
};

enum Mark : u32 {
    needsOpen = 1,
    allowsDefault = 2, // accepts GRABIX_DEFAULT_ACTIONS
    lastOptional = 4,  // the last pointer may be NULL
    eitherOfTwo = 8,   // one of the first two pointers may be NULL
    ownError = 16,     // returns GRABIX_ERROR_BAD_CAMERA_ATTRIBUTE for a wrong id
    neverSucceeds = 32,
};

using Ids = std::vector<u32>;
constexpr u32 noNullPointer = 99;

struct Row {
    // The ids become the first arguments of the function. All other numbers are 0. Each pointer refers to the text "5",
    // except the one that should be NULL.
    template <class... Arguments>
    Row(const char* name, i32 (*function)(Arguments...), Subject subject, u32 marks = 0)
        : name(name), subject(subject), marks(marks), pointers((std::is_pointer_v<Arguments> + ...))
    {
        call = [function](const Ids& ids, u32 nullPointer) {
            alignas(double) char buffers[3][256] = {"5", "5", "5"};
            u32 numbers = 0, pointers = 0;
            const auto next = [&]<class Argument>() -> Argument {
                if constexpr (std::is_pointer_v<Argument>) {
                    void* buffer = buffers[pointers];
                    return pointers++ == nullPointer ? nullptr : static_cast<Argument>(buffer);
                } else {
                    return static_cast<Argument>(numbers < ids.size() ? ids[numbers++] : 0);
                }
            };
            return std::apply(function, std::tuple<Arguments...>{next.template operator()<Arguments>()...});
        };
    }

    const char* name;
    Subject subject;
    u32 marks;
    u32 pointers;
    std::function<i32(const Ids&, u32 nullPointer)> call;
};

#define ROW(function, ...) Row(#function, function, Subject::__VA_ARGS__)

std::vector<Row> rows()
{
    return {
        ROW(imgGetCameraAttributeNumeric, none),
        ROW(imgSetCameraAttributeNumeric, none),
        ROW(imgGetCameraAttributeString, none),
        ROW(imgSetCameraAttributeString, none),
        ROW(grabixuConnectCameraAttributes, link, needsOpen | ownError),
        ROW(grabixuCameraAttributeNumericCreate, none, needsOpen),
        ROW(grabixuCameraAttributeStringCreate, none, needsOpen),
        ROW(grabixuCameraAttributeGetNumRoots, none),
        ROW(grabixuCameraAttributeGetRootIds, none),
        ROW(grabixuCameraAttributeCopy, anyAttribute, needsOpen),
        ROW(grabixuCameraAttributeDelete, anyAttribute, needsOpen | ownError),
        ROW(grabixuCameraAttributeGetNumChildren, anyAttribute, ownError),
        ROW(grabixuCameraAttributeGetChildrenIds, anyAttribute, ownError),
        ROW(grabixuCameraAttributeGetNumValues, anyAttribute),
        ROW(grabixuCameraAttributeSetName, attributeOrValue, needsOpen),
        ROW(grabixuCameraAttributeGetInfo, attributeOrValue, allowsDefault | eitherOfTwo),
        ROW(grabixuCameraAttributeGetActionIds, attributeOrValue, allowsDefault | lastOptional),
        ROW(grabixuCameraAttributeNumericSetCurrent, numeric, needsOpen),
        ROW(grabixuCameraAttributeNumericSetDefault, numeric, needsOpen),
        ROW(grabixuCameraAttributeNumericSetMin, numeric, needsOpen),
        ROW(grabixuCameraAttributeNumericSetMax, numeric, needsOpen),
        ROW(grabixuCameraAttributeNumericSetIncrement, numeric, needsOpen),
        ROW(grabixuCameraAttributeNumericSetPrecision, numeric, needsOpen),
        ROW(grabixuCameraAttributeNumericSetMultiplier, numeric, needsOpen),
        ROW(grabixuCameraAttributeNumericSetOffset, numeric, needsOpen),
        ROW(grabixuCameraAttributeNumericSetUnits, numeric, needsOpen),
        ROW(grabixuCameraAttributeNumericSetOffsetFirst, numeric),
        ROW(grabixuCameraAttributeNumericGetCurrent, numeric),
        ROW(grabixuCameraAttributeNumericGetDefault, numeric),
        ROW(grabixuCameraAttributeNumericGetMin, numeric),
        ROW(grabixuCameraAttributeNumericGetMax, numeric),
        ROW(grabixuCameraAttributeNumericGetIncrement, numeric),
        ROW(grabixuCameraAttributeNumericGetPrecision, numeric),
        ROW(grabixuCameraAttributeNumericGetMultiplier, numeric),
        ROW(grabixuCameraAttributeNumericGetOffset, numeric),
        ROW(grabixuCameraAttributeNumericGetOffsetFirst, numeric),
        ROW(grabixuCameraAttributeNumericGetUnitsSize, numeric),
        ROW(grabixuCameraAttributeNumericGetUnits, numeric),
        ROW(grabixuCameraAttributeNumericGetFormattedValue, numeric),
        ROW(grabixuCameraAttributeNumericGetUnformattedValue, numeric),
        ROW(grabixuCameraAttributeNumericGetUnformattedValueIsValid, numeric),
        ROW(grabixuCameraAttributeNumericGetIncrementEx, numeric, lastOptional),
        ROW(grabixuCameraAttributeStringCreateValue, list, needsOpen),
        ROW(grabixuCameraAttributeStringValueSetName, list, needsOpen),
        ROW(grabixuCameraAttributeStringDeleteValue, list, needsOpen),
        ROW(grabixuCameraAttributeStringSetCurrent, list, needsOpen),
        ROW(grabixuCameraAttributeStringSetDefault, list, needsOpen),
        ROW(grabixuCameraAttributeStringValueAdd, list, needsOpen | neverSucceeds),
        ROW(grabixuCameraAttributeStringGetCurrent, list, lastOptional),
        ROW(grabixuCameraAttributeStringGetDefault, list, lastOptional),
        ROW(grabixuCameraAttributeGetValueIds, list),
        ROW(grabixuCameraActionClockCreate, anyAction, needsOpen),
        ROW(grabixuCameraActionInterfaceCreate, anyAction, needsOpen),
        ROW(grabixuCameraActionPGCreate, anyAction, needsOpen | allowsDefault),
        ROW(grabixuCameraActionSerialCreate, anyAction, needsOpen | allowsDefault),
        ROW(grabixuCameraActionDelete, anyAction, needsOpen | allowsDefault),
        ROW(grabixuCameraActionMove, anyAction, needsOpen | allowsDefault),
        ROW(grabixuCameraActionGetType, anyAction, allowsDefault),
        ROW(grabixuCameraActionGetIndex, anyAction, allowsDefault),
        ROW(grabixuCameraActionClockUseBoundAttribute, clock, needsOpen),
        ROW(grabixuCameraActionClockUseFormattedValue, clock, needsOpen),
        ROW(grabixuCameraActionClockSetFreq, clock, needsOpen),
        ROW(grabixuCameraActionInterfaceAddSetting, interface, needsOpen),
        ROW(grabixuCameraActionInterfaceAddSettingBool32, interface, needsOpen),
        ROW(grabixuCameraActionInterfaceAddSettingRect, interface, needsOpen),
        ROW(grabixuCameraActionInterfaceAddSettingString, interface, needsOpen),
        ROW(grabixuCameraActionInterfaceAddOldStyleTapPosition, interface, needsOpen),
        ROW(grabixuCameraActionInterfaceAddOldStyleTapIsStacked, interface, needsOpen),
        ROW(grabixuCameraActionInterfaceDeleteSetting, interface),
        ROW(grabixuCameraActionInterfaceGetNumKeys, interface),
        ROW(grabixuCameraActionInterfaceGetKey, interface),
        ROW(grabixuCameraActionInterfaceGetSetting, interface),
        ROW(grabixuCameraActionInterfaceSetInterfaceType, interface),
        ROW(grabixuCameraActionInterfaceGetInterfaceType, interface),
        ROW(grabixuCameraActionPGSetMode, pattern, needsOpen),
        ROW(grabixuCameraActionPGSetGate, pattern, needsOpen),
        ROW(grabixuCameraActionPGSetGatePolarity, pattern, needsOpen),
        ROW(grabixuCameraActionPGSetSource, pattern, needsOpen | allowsDefault),
        ROW(grabixuCameraActionPGSetMinWaveformTicks, pattern, needsOpen | allowsDefault),
        ROW(grabixuCameraActionPGSetCaptureFollowsPG, pattern, needsOpen | allowsDefault),
        ROW(grabixuCameraActionPGCreateExpression, pattern, needsOpen | allowsDefault),
        ROW(grabixuCameraActionPGDeleteExpressions, pattern, needsOpen | allowsDefault),
        ROW(grabixuCameraActionPGAddExpressionString, pattern, needsOpen | allowsDefault),
        ROW(grabixuCameraActionPGAddExpressionNumeric, pattern, needsOpen | allowsDefault),
        ROW(grabixuCameraActionPGGetCtrlLinesInAction, pattern, needsOpen | allowsDefault | lastOptional),
        ROW(grabixuCameraActionPGGetSource, pattern, allowsDefault),
        ROW(grabixuCameraActionPGGetMinWaveformTicks, pattern, allowsDefault),
        ROW(grabixuCameraActionPGClearMinWaveformTicks, pattern, allowsDefault),
        ROW(grabixuCameraActionPGGetCaptureFollowsPG, pattern, allowsDefault),
        ROW(grabixuCameraActionPGGetInitialState, pattern, allowsDefault),
        ROW(grabixuCameraActionPGGetIdleState, pattern, allowsDefault),
        ROW(grabixuCameraActionPGSetInitialState, pattern, allowsDefault),
        ROW(grabixuCameraActionPGSetIdleState, pattern, allowsDefault),
        ROW(grabixuCameraActionPGExpressionGetValue, pattern, allowsDefault),
        ROW(grabixuCameraActionPGExpressionGetNumOperations, pattern, allowsDefault),
        ROW(grabixuCameraActionPGExpressionGetType, pattern, allowsDefault),
        ROW(grabixuCameraActionPGExpressionGetNumericOperation, pattern, allowsDefault),
        ROW(grabixuCameraActionPGGetExpressionIds, pattern, allowsDefault | lastOptional),
        ROW(grabixuCameraActionPGExpressionGetStringOperation, pattern, allowsDefault | lastOptional),
        ROW(grabixuCameraActionSerialSetCommand, serial, needsOpen | allowsDefault),
        ROW(grabixuCameraActionSerialSetResponse, serial, needsOpen | allowsDefault),
        ROW(grabixuCameraActionSerialSetDelay, serial, needsOpen | allowsDefault),
        ROW(grabixuCameraActionSerialGetDelay, serial, needsOpen | allowsDefault),
        ROW(grabixuCameraActionSerialClearDelay, serial, needsOpen | allowsDefault),
        ROW(grabixuCameraActionSerialGetCommand, serial, allowsDefault | lastOptional),
        ROW(grabixuCameraActionSerialGetResponse, serial, allowsDefault | lastOptional),
    };
}

class CameraExports : public CameraDescriptionTest {
protected:
    struct Choice {
        Ids right, wrong, ofDefaultActions;
    };

    // Opens the interface again, because the function that was tested before may have deleted objects. Creates objects
    // of all kinds, and returns the ids for functions of this kind.
    Choice createObjects(Subject subject)
    {
        imgClose(board, 1);
        open();
        goTo(GRABIX_STATE_OPEN);
        const u32 number = addNumeric("5", 0), mode = ask(grabixuCameraAttributeStringCreate, "Mode");
        const u32 value = ask(grabixuCameraAttributeStringCreateValue, mode, "Fast");
        const u32 clockAction = ask(grabixuCameraActionClockCreate, number);
        const u32 interfaceAction = ask(grabixuCameraActionInterfaceCreate, value);
        tell(grabixuCameraActionInterfaceAddSetting, value, interfaceAction, IMG_ATTR_CONFIG_DELAY, 0);
        const auto patternOf = [&](u32 owner) {
            const u32 action = ask(grabixuCameraActionPGCreate, owner);
            const u32 expression = ask(grabixuCameraActionPGCreateExpression, owner, action, 0);
            tell(grabixuCameraActionPGAddExpressionNumeric, owner, action, 0, expression, GRABIX_PG_PLUS, 1);
            return Ids{owner, action, 0, expression};
        };
        const auto serialNumberOf = [&](u32 owner) { return Ids{owner, ask(grabixuCameraActionSerialCreate, owner)}; };
        const u32 other = ask(grabixuCameraActionPGCreate, number);
        const std::map<Subject, Choice> choices = {
            {Subject::none, {}},
            {Subject::link, {{mode, number, value}, {value, number, value}}},
            {Subject::anyAttribute, {{mode}, {value}}},
            {Subject::attributeOrValue, {{value}, {clockAction}, {0}}},
            {Subject::numeric, {{number}, {mode}}},
            {Subject::list, {{mode, value}, {number, value}}},
            {Subject::anyAction, {serialNumberOf(value), {clockAction}, serialNumberOf(0)}},
            {Subject::clock, {{number, clockAction}, {number, other}}},
            {Subject::interface, {{value, interfaceAction}, {number, other}}},
            {Subject::pattern, {patternOf(mode), {value, interfaceAction}, patternOf(0)}},
            {Subject::serial, {serialNumberOf(mode), {number, other}, serialNumberOf(0)}},
        };
        // This board has no adjustable clock, so with this action, the camera couldn't be initialized.
        if (subject != Subject::clock) tell(grabixuCameraActionDelete, number, clockAction);
        return choices.at(subject);
    }

    i32 call(const Row& row, Ids ids, u32 nullPointer = noNullPointer) const
    {
        ids.insert(ids.begin(), session);
        return row.call(ids, nullPointer);
    }
};

} // namespace

TEST_F(CameraExports, RejectInvalidArgumentsAndWrongStates)
{
    for (const Row& row : rows()) {
        SCOPED_TRACE(row.name);
        const i32 success = row.marks & neverSucceeds ? GRABIX_ERROR_NULL_POINTER : 0;
        Choice ids = createObjects(row.subject);
        if (!ids.wrong.empty()) {
            EXPECT_EQ(call(row, ids.wrong),
                      row.marks & ownError ? GRABIX_ERROR_BAD_CAMERA_ATTRIBUTE : GRABIX_ERROR_NULL_POINTER);
        }
        if (!ids.ofDefaultActions.empty()) {
            EXPECT_EQ(call(row, ids.ofDefaultActions), row.marks & allowsDefault ? 0 : GRABIX_ERROR_NULL_POINTER);
        }
        for (u32 i = 0; i < row.pointers; ++i) {
            const bool isOptional =
                (row.marks & lastOptional && i + 1 == row.pointers) || (row.marks & eitherOfTwo && i < 2);
            EXPECT_EQ(call(row, ids.right, i), isOptional ? 0 : GRABIX_ERROR_NULL_POINTER) << "pointer " << i;
        }
        EXPECT_EQ(call(row, ids.right), success);

        ids = createObjects(row.subject);
        if (row.subject == Subject::clock) tell(grabixuCameraActionDelete, ids.right[0], ids.right[1]);
        goTo(GRABIX_STATE_CAMERA_INITIALIZED);
        EXPECT_EQ(call(row, ids.right), row.marks & needsOpen ? GRABIX_ERROR_ALREADY_INITIALIZED : success);

        imgClose(board, 1);
        EXPECT_EQ(call(row, ids.right), GRABIX_ERROR_INVALID_INTERFACE);
        if (row.pointers > 0 && !(row.marks & eitherOfTwo)) {
            EXPECT_EQ(call(row, ids.right, 0), GRABIX_ERROR_NULL_POINTER);
        }
    }
}
