// What all functions on a camera's description have in common: how they answer a NULL, a closed id, a wrong state and
// the id of something else.
#include <functional>
#include <map>

#include "tests/support/camera_test.h"

namespace {

// What the ids behind the interface's name.
enum class Subject { none, link, anyAttribute, anyList, numeric, list, anyOwner, clock, interface, pattern, serial };

enum Mark : u32 {
    needsOpen = 1,
    zero = 2,         // takes GRABIX_DEFAULT_ACTIONS
    lastOptional = 4, // its last pointer may be NULL
    eitherOfTwo = 8,  // one of its first two may
    ownError = 16,    // a wrong id is GRABIX_ERROR_BAD_CAMERA_ATTRIBUTE
    neverSucceeds = 32,
};

using Ids = std::vector<u32>;
constexpr u32 noPointer = 99;

struct Row {
    // The ids stand for the first arguments. Other numbers are 0, and pointers point to "5", but for one that is NULL.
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
        ROW(grabixuCameraAttributeSetName, anyList, needsOpen),
        ROW(grabixuCameraAttributeGetInfo, anyList, zero | eitherOfTwo),
        ROW(grabixuCameraAttributeGetActionIds, anyList, zero | lastOptional),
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
        ROW(grabixuCameraActionClockCreate, anyOwner, needsOpen),
        ROW(grabixuCameraActionInterfaceCreate, anyOwner, needsOpen),
        ROW(grabixuCameraActionPGCreate, anyOwner, needsOpen | zero),
        ROW(grabixuCameraActionSerialCreate, anyOwner, needsOpen | zero),
        ROW(grabixuCameraActionDelete, anyOwner, needsOpen | zero),
        ROW(grabixuCameraActionMove, anyOwner, needsOpen | zero),
        ROW(grabixuCameraActionGetType, anyOwner, zero),
        ROW(grabixuCameraActionGetIndex, anyOwner, zero),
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
        ROW(grabixuCameraActionPGSetSource, pattern, needsOpen | zero),
        ROW(grabixuCameraActionPGSetMinWaveformTicks, pattern, needsOpen | zero),
        ROW(grabixuCameraActionPGSetCaptureFollowsPG, pattern, needsOpen | zero),
        ROW(grabixuCameraActionPGCreateExpression, pattern, needsOpen | zero),
        ROW(grabixuCameraActionPGDeleteExpressions, pattern, needsOpen | zero),
        ROW(grabixuCameraActionPGAddExpressionString, pattern, needsOpen | zero),
        ROW(grabixuCameraActionPGAddExpressionNumeric, pattern, needsOpen | zero),
        ROW(grabixuCameraActionPGGetCtrlLinesInAction, pattern, needsOpen | zero | lastOptional),
        ROW(grabixuCameraActionPGGetSource, pattern, zero),
        ROW(grabixuCameraActionPGGetMinWaveformTicks, pattern, zero),
        ROW(grabixuCameraActionPGClearMinWaveformTicks, pattern, zero),
        ROW(grabixuCameraActionPGGetCaptureFollowsPG, pattern, zero),
        ROW(grabixuCameraActionPGGetInitialState, pattern, zero),
        ROW(grabixuCameraActionPGGetIdleState, pattern, zero),
        ROW(grabixuCameraActionPGSetInitialState, pattern, zero),
        ROW(grabixuCameraActionPGSetIdleState, pattern, zero),
        ROW(grabixuCameraActionPGExpressionGetValue, pattern, zero),
        ROW(grabixuCameraActionPGExpressionGetNumOperations, pattern, zero),
        ROW(grabixuCameraActionPGExpressionGetType, pattern, zero),
        ROW(grabixuCameraActionPGExpressionGetNumericOperation, pattern, zero),
        ROW(grabixuCameraActionPGGetExpressionIds, pattern, zero | lastOptional),
        ROW(grabixuCameraActionPGExpressionGetStringOperation, pattern, zero | lastOptional),
        ROW(grabixuCameraActionSerialSetCommand, serial, needsOpen | zero),
        ROW(grabixuCameraActionSerialSetResponse, serial, needsOpen | zero),
        ROW(grabixuCameraActionSerialSetDelay, serial, needsOpen | zero),
        ROW(grabixuCameraActionSerialGetDelay, serial, needsOpen | zero),
        ROW(grabixuCameraActionSerialClearDelay, serial, needsOpen | zero),
        ROW(grabixuCameraActionSerialGetCommand, serial, zero | lastOptional),
        ROW(grabixuCameraActionSerialGetResponse, serial, zero | lastOptional),
    };
}

class CameraExports : public CameraDescribed {
protected:
    struct Choice {
        Ids right, wrong, ofDefaultActions;
    };

    // On an interface of its own, since a function may delete what it is given.
    Choice describe(Subject subject)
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
        const auto serialOf = [&](u32 owner) { return Ids{owner, ask(grabixuCameraActionSerialCreate, owner)}; };
        const u32 other = ask(grabixuCameraActionPGCreate, number);
        const std::map<Subject, Choice> choices = {
            {Subject::none, {}},
            {Subject::link, {{mode, number, value}, {value, number, value}}},
            {Subject::anyAttribute, {{mode}, {value}}},
            {Subject::anyList, {{value}, {clockAction}, {0}}},
            {Subject::numeric, {{number}, {mode}}},
            {Subject::list, {{mode, value}, {number, value}}},
            {Subject::anyOwner, {serialOf(value), {clockAction}, serialOf(0)}},
            {Subject::clock, {{number, clockAction}, {number, other}}},
            {Subject::interface, {{value, interfaceAction}, {number, other}}},
            {Subject::pattern, {patternOf(mode), {value, interfaceAction}, patternOf(0)}},
            {Subject::serial, {serialOf(mode), {number, other}, serialOf(0)}},
        };
        // This board has no clock to set, so that action mustn't run.
        if (subject != Subject::clock) tell(grabixuCameraActionDelete, number, clockAction);
        return choices.at(subject);
    }

    i32 call(const Row& row, Ids ids, u32 nullPointer = noPointer) const
    {
        ids.insert(ids.begin(), session);
        return row.call(ids, nullPointer);
    }
};

} // namespace

TEST_F(CameraExports, CheckTheirArgumentsAndTheState)
{
    for (const Row& row : rows()) {
        SCOPED_TRACE(row.name);
        const i32 success = row.marks & neverSucceeds ? GRABIX_ERROR_NULL_POINTER : 0;
        Choice ids = describe(row.subject);
        if (!ids.wrong.empty()) {
            EXPECT_EQ(call(row, ids.wrong),
                      row.marks & ownError ? GRABIX_ERROR_BAD_CAMERA_ATTRIBUTE : GRABIX_ERROR_NULL_POINTER);
        }
        if (!ids.ofDefaultActions.empty()) {
            EXPECT_EQ(call(row, ids.ofDefaultActions), row.marks & zero ? 0 : GRABIX_ERROR_NULL_POINTER);
        }
        for (u32 i = 0; i < row.pointers; ++i) {
            const bool isOptional =
                (row.marks & lastOptional && i + 1 == row.pointers) || (row.marks & eitherOfTwo && i < 2);
            EXPECT_EQ(call(row, ids.right, i), isOptional ? 0 : GRABIX_ERROR_NULL_POINTER) << "pointer " << i;
        }
        EXPECT_EQ(call(row, ids.right), success);

        ids = describe(row.subject);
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
