/* For tools that edit the description of a camera: its attributes, and the actions that make camera and board follow
   them. The functions work on what an open interface has, never on a file. Programs that only set a camera's attributes
   need none of them: see imgSetCameraAttributeNumeric.

   The id is that of an interface or of a session. Any thread may call; each call holds the board while it lasts.

   Functions marked "Open" work only in GRABIX_STATE_OPEN, which grabixuChangeExecutionState reaches, and else give
   GRABIX_ERROR_ALREADY_INITIALIZED; the others work in every state. A change takes effect when its actions next run.

   Attributes, their values, actions and expressions have ids, which are never 0. The interface owns them all. A copy
   has new ids, and so has everything after a camera file was loaded. An id of nothing, or of the wrong kind of thing,
   is GRABIX_ERROR_NULL_POINTER unless something else is said.

   Arrays and texts are written whole: ask for the count or length first, and leave room for a text's terminator. Names
   are compared without regard to case. */
#ifndef GRABIX_CAMERA_DESCRIPTION_H
#define GRABIX_CAMERA_DESCRIPTION_H

#include <stdint.h>

#ifdef __cplusplus
extern "C" {
#endif

/* ---- Attributes ---------------------------------------------------------------------------------------------------

   An attribute is numeric, or a list of named values. It may depend on one value of a list, and then counts only while
   that value is current. Those that depend on nothing are the roots. */

/* Open. The new attribute is the last root. A copy comes with all that depends on the attribute. */
int32_t grabixuCameraAttributeNumericCreate(uint32_t id, const char* name, uint32_t* newId);
int32_t grabixuCameraAttributeStringCreate(uint32_t id, const char* name, uint32_t* newId);
int32_t grabixuCameraAttributeCopy(uint32_t id, uint32_t attribute, uint32_t* newId);

/* Open. What depends on the attribute goes with it. An unknown one is GRABIX_ERROR_BAD_CAMERA_ATTRIBUTE. */
int32_t grabixuCameraAttributeDelete(uint32_t id, uint32_t attribute);

/* Open. Makes the child, a root, depend on a value of the parent. An unknown id, a child that is no root and a parent
   that depends on the child are GRABIX_ERROR_BAD_CAMERA_ATTRIBUTE. */
int32_t grabixuConnectCameraAttributes(uint32_t id, uint32_t parent, uint32_t child, uint32_t value);

/* Open. Of an attribute or a value. What depends on a value keeps to the old name, unlike with
   grabixuCameraAttributeStringValueSetName. */
int32_t grabixuCameraAttributeSetName(uint32_t id, uint32_t object, const char* name);

/* Stands for the list of the camera's default actions, where that is said. They run before those of the attributes. */
enum { GRABIX_DEFAULT_ACTIONS = 0 };

enum {
    GRABIX_CAMERA_OBJECT_NUMERIC = 0,
    GRABIX_CAMERA_OBJECT_LIST = 1,
    GRABIX_CAMERA_OBJECT_ACTIONS = 2 /* a value of a list, or the default actions */
};

/* Of an attribute, a value or GRABIX_DEFAULT_ACTIONS. Without a name it returns the name's size, the terminator
   included; with one it leaves the size alone. */
int32_t grabixuCameraAttributeGetInfo(uint32_t id, uint32_t object, uint32_t* nameSize, char* name, uint32_t* kind);

int32_t grabixuCameraAttributeGetNumRoots(uint32_t id, uint32_t* count);
int32_t grabixuCameraAttributeGetRootIds(uint32_t id, uint32_t* ids);

/* What depends on the value of this name. An unknown attribute is GRABIX_ERROR_BAD_CAMERA_ATTRIBUTE, and its count
   0xFFFFFFFF. */
int32_t grabixuCameraAttributeGetNumChildren(uint32_t id, uint32_t attribute, const char* valueName, uint32_t* count);
int32_t grabixuCameraAttributeGetChildrenIds(uint32_t id, uint32_t attribute, const char* valueName, uint32_t* ids);

/* Of an attribute, a value or GRABIX_DEFAULT_ACTIONS, in the order in which they run. The ids may be NULL. */
int32_t grabixuCameraAttributeGetActionIds(uint32_t id, uint32_t owner, uint32_t* count, uint32_t* ids);

/* ---- Numeric attributes -------------------------------------------------------------------------------------------

   The camera gets a whole number, the raw value. The user sees raw * multiplier + offset, or with offsetFirst
   (raw + offset) * multiplier. Everything is 0 in a new attribute, the multiplier too. */

/* Open. Raw values, stored without a check. A valid one lies within the limits and is a multiple of the increment,
   unless that is 0. */
int32_t grabixuCameraAttributeNumericSetCurrent(uint32_t id, uint32_t attribute, int32_t value);
int32_t grabixuCameraAttributeNumericSetDefault(uint32_t id, uint32_t attribute, int32_t value);
int32_t grabixuCameraAttributeNumericSetMin(uint32_t id, uint32_t attribute, int32_t value);
int32_t grabixuCameraAttributeNumericSetMax(uint32_t id, uint32_t attribute, int32_t value);
int32_t grabixuCameraAttributeNumericSetIncrement(uint32_t id, uint32_t attribute, uint32_t value);

/* Open. The decimal places to which a displayed value is rounded when it is set, and the text shown beside it. */
int32_t grabixuCameraAttributeNumericSetPrecision(uint32_t id, uint32_t attribute, uint32_t value);
int32_t grabixuCameraAttributeNumericSetUnits(uint32_t id, uint32_t attribute, const char* units);

/* Open. The one that is set first is applied first. */
int32_t grabixuCameraAttributeNumericSetMultiplier(uint32_t id, uint32_t attribute, double value);
int32_t grabixuCameraAttributeNumericSetOffset(uint32_t id, uint32_t attribute, double value);

/* Changes that order, in any state. */
int32_t grabixuCameraAttributeNumericSetOffsetFirst(uint32_t id, uint32_t attribute, uint8_t offsetFirst);

int32_t grabixuCameraAttributeNumericGetCurrent(uint32_t id, uint32_t attribute, int32_t* value);
int32_t grabixuCameraAttributeNumericGetDefault(uint32_t id, uint32_t attribute, int32_t* value);
int32_t grabixuCameraAttributeNumericGetMin(uint32_t id, uint32_t attribute, int32_t* value);
int32_t grabixuCameraAttributeNumericGetMax(uint32_t id, uint32_t attribute, int32_t* value);
int32_t grabixuCameraAttributeNumericGetIncrement(uint32_t id, uint32_t attribute, uint32_t* value);
int32_t grabixuCameraAttributeNumericGetPrecision(uint32_t id, uint32_t attribute, uint32_t* value);
int32_t grabixuCameraAttributeNumericGetMultiplier(uint32_t id, uint32_t attribute, double* value);
int32_t grabixuCameraAttributeNumericGetOffset(uint32_t id, uint32_t attribute, double* value);
int32_t grabixuCameraAttributeNumericGetOffsetFirst(uint32_t id, uint32_t attribute, uint8_t* offsetFirst);
int32_t grabixuCameraAttributeNumericGetUnitsSize(uint32_t id, uint32_t attribute, uint32_t* length);
int32_t grabixuCameraAttributeNumericGetUnits(uint32_t id, uint32_t attribute, char* units);

/* Also the increment as a raw value is displayed, with the offset. That may be NULL. */
int32_t grabixuCameraAttributeNumericGetIncrementEx(uint32_t id, uint32_t attribute, uint32_t* increment,
                                                    double* displayed);

/* From raw to displayed, and from displayed to the nearest raw value, valid or not. */
int32_t grabixuCameraAttributeNumericGetFormattedValue(uint32_t id, uint32_t attribute, int32_t raw, double* displayed);
int32_t grabixuCameraAttributeNumericGetUnformattedValue(uint32_t id, uint32_t attribute, double displayed,
                                                         int32_t* raw);
int32_t grabixuCameraAttributeNumericGetUnformattedValueIsValid(uint32_t id, uint32_t attribute, int32_t raw,
                                                                uint8_t* isValid);

/* ---- List attributes ------------------------------------------------------------------------------------------- */

/* Open. The new value is the last. */
int32_t grabixuCameraAttributeStringCreateValue(uint32_t id, uint32_t attribute, const char* name, uint32_t* newId);

/* Open. It would take over a value that belongs to nobody. There are none such, so it never succeeds. */
int32_t grabixuCameraAttributeStringValueAdd(uint32_t id, uint32_t attribute, const uint32_t* value);

/* Open. What depends on the value goes on depending on it. */
int32_t grabixuCameraAttributeStringValueSetName(uint32_t id, uint32_t attribute, uint32_t value, const char* name);

/* Open. What depends on the value's name stays. A value that the attribute doesn't have is no error. Attribute 0
   gives GRABIX_ERROR_NOT_FOR_64_BIT. */
int32_t grabixuCameraAttributeStringDeleteValue(uint32_t id, uint32_t attribute, uint32_t value);

/* Open. The name needn't be that of a value, and no action runs. */
int32_t grabixuCameraAttributeStringSetCurrent(uint32_t id, uint32_t attribute, const char* valueName);
int32_t grabixuCameraAttributeStringSetDefault(uint32_t id, uint32_t attribute, const char* valueName);

/* The name may be NULL. */
int32_t grabixuCameraAttributeStringGetCurrent(uint32_t id, uint32_t attribute, uint32_t* length, char* valueName);
int32_t grabixuCameraAttributeStringGetDefault(uint32_t id, uint32_t attribute, uint32_t* length, char* valueName);

/* A numeric attribute has the count 0. */
int32_t grabixuCameraAttributeGetNumValues(uint32_t id, uint32_t attribute, uint32_t* count);
int32_t grabixuCameraAttributeGetValueIds(uint32_t id, uint32_t attribute, uint32_t* ids);

/* ---- Actions ------------------------------------------------------------------------------------------------------

   An action has an owner. An attribute's actions run whenever the attribute counts, a value's while it is current too.
   Serial actions run when an acquisition is set up, all others when the camera is initialized. The first that fails
   ends it. */

enum {
    GRABIX_CAMERA_ACTION_CLOCK = 0,
    GRABIX_CAMERA_ACTION_INTERFACE = 1,
    GRABIX_CAMERA_ACTION_PG = 2,
    GRABIX_CAMERA_ACTION_SERIAL = 3
};

/* Open. The new action is the owner's last. The owner is an attribute or a value. */
int32_t grabixuCameraActionClockCreate(uint32_t id, uint32_t owner, uint32_t* newId);
int32_t grabixuCameraActionInterfaceCreate(uint32_t id, uint32_t owner, uint32_t* newId);

/* Open. Here and in the next four the owner may also be GRABIX_DEFAULT_ACTIONS. */
int32_t grabixuCameraActionPGCreate(uint32_t id, uint32_t owner, uint32_t* newId);
int32_t grabixuCameraActionSerialCreate(uint32_t id, uint32_t owner, uint32_t* newId);

/* Open. An action that the owner doesn't have is no error. */
int32_t grabixuCameraActionDelete(uint32_t id, uint32_t owner, uint32_t action);

/* Open. In front of the action that has this index now; with the number of actions, to the end. The action gets a new
   id. */
int32_t grabixuCameraActionMove(uint32_t id, uint32_t owner, uint32_t action, uint32_t newIndex);

int32_t grabixuCameraActionGetType(uint32_t id, uint32_t owner, uint32_t action, uint32_t* kind);

/* 0xFFFFFFFF for an action that the owner doesn't have. */
int32_t grabixuCameraActionGetIndex(uint32_t id, uint32_t owner, uint32_t action, uint32_t* index);

/* ---- Clock actions ------------------------------------------------------------------------------------------------

   They set IMG_ATTR_MASTER_CLOCK, which is in megahertz. The owner is an attribute or a value, and all three are Open.
 */
int32_t grabixuCameraActionClockSetFreq(uint32_t id, uint32_t owner, uint32_t action, double frequency);

/* The frequency is the owner's raw value. An owner that isn't numeric is GRABIX_ERROR_CAMERA_FILE_CORRUPT. */
int32_t grabixuCameraActionClockUseBoundAttribute(uint32_t id, uint32_t owner, uint32_t action, uint8_t use);

/* Then it is the owner's displayed value. */
int32_t grabixuCameraActionClockUseFormattedValue(uint32_t id, uint32_t owner, uint32_t action, uint8_t use);

/* ---- Interface actions --------------------------------------------------------------------------------------------

   They set attributes of the board, IMG_ATTR_..., in the order in which the settings were first added. The owner is an
   attribute or a value. */

/* Open. A second setting for an attribute replaces the first. Its type must be the attribute's when the action runs. */
int32_t grabixuCameraActionInterfaceAddSetting(uint32_t id, uint32_t owner, uint32_t action, uint32_t attribute,
                                               uint32_t value);
int32_t grabixuCameraActionInterfaceAddSettingBool32(uint32_t id, uint32_t owner, uint32_t action, uint32_t attribute,
                                                     uint32_t value);
int32_t grabixuCameraActionInterfaceAddSettingRect(uint32_t id, uint32_t owner, uint32_t action, uint32_t attribute,
                                                   uint32_t top, uint32_t left, uint32_t height, uint32_t width);
int32_t grabixuCameraActionInterfaceAddSettingString(uint32_t id, uint32_t owner, uint32_t action, uint32_t attribute,
                                                     const char* value);

/* Open. Where the taps 0 to 7 lie, and whether they are stacked. */
enum {
    GRABIX_TAP_POSITION_UNUSED = 0,
    GRABIX_TAP_POSITION_NORMAL = 1,
    GRABIX_TAP_POSITION_ADJACENT = 2,
    GRABIX_TAP_POSITION_HALF_TOP = 3,
    GRABIX_TAP_POSITION_HALF_BOTTOM = 4,
    GRABIX_TAP_POSITION_HALF_LEFT = 5,
    GRABIX_TAP_POSITION_HALF_RIGHT = 6,
    GRABIX_TAP_POSITION_QUAD_TOP_LEFT = 7,
    GRABIX_TAP_POSITION_QUAD_TOP_RIGHT = 8,
    GRABIX_TAP_POSITION_QUAD_BOTTOM_LEFT = 9,
    GRABIX_TAP_POSITION_QUAD_BOTTOM_RIGHT = 10,
    GRABIX_TAP_POSITION_QUAD_HORIZONTAL_1 = 11, /* to 14 */
    GRABIX_TAP_POSITION_QUAD_VERTICAL_1 = 15,   /* to 18 */
    GRABIX_TAP_POSITION_OCT_HORIZONTAL_1 = 19   /* to 26 */
};
int32_t grabixuCameraActionInterfaceAddOldStyleTapPosition(uint32_t id, uint32_t owner, uint32_t action, uint32_t tap,
                                                           uint32_t position);
int32_t grabixuCameraActionInterfaceAddOldStyleTapIsStacked(uint32_t id, uint32_t owner, uint32_t action,
                                                            uint32_t isStacked);

/* A setting that isn't there is no error. */
int32_t grabixuCameraActionInterfaceDeleteSetting(uint32_t id, uint32_t owner, uint32_t action, uint32_t attribute);

/* The settings by their index. The value has the setting's type, as with imgGetAttribute. A text can't be read: it is
   GRABIX_ERROR_NULL_POINTER, like an index past the end. */
int32_t grabixuCameraActionInterfaceGetNumKeys(uint32_t id, uint32_t owner, uint32_t action, uint32_t* count);
int32_t grabixuCameraActionInterfaceGetKey(uint32_t id, uint32_t owner, uint32_t action, uint32_t index,
                                           uint32_t* attribute);
int32_t grabixuCameraActionInterfaceGetSetting(uint32_t id, uint32_t owner, uint32_t action, uint32_t index,
                                               void* value);

/* The action runs only on boards with this IMG_ATTR_INTERFACE_TYPE. A new action runs on all. */
int32_t grabixuCameraActionInterfaceSetInterfaceType(uint32_t id, uint32_t owner, uint32_t action, uint32_t typeCode);
int32_t grabixuCameraActionInterfaceGetInterfaceType(uint32_t id, uint32_t owner, uint32_t action, uint32_t* typeCode);

/* ---- Pattern-generation actions -----------------------------------------------------------------------------------

   They set the attributes IMG_ATTR_PG_... and leave alone what they weren't given, which reads as 0. The owner may be
   GRABIX_DEFAULT_ACTIONS unless something else is said. A line above 7 is GRABIX_ERROR_PG_BAD_LINE. */
int32_t grabixuCameraActionPGGetMaxNumLines(uint32_t* count);

/* Open; the owner is an attribute or a value. These are programmed at the action's first run only, and aren't saved in
   a camera file. Mode 1 repeats the waveform by itself, and 3 runs it at each edge of the gate: a GRABIX_GATE_ of
   signals.h. */
int32_t grabixuCameraActionPGSetMode(uint32_t id, uint32_t owner, uint32_t action, uint32_t mode);
int32_t grabixuCameraActionPGSetGate(uint32_t id, uint32_t owner, uint32_t action, uint32_t gate);
int32_t grabixuCameraActionPGSetGatePolarity(uint32_t id, uint32_t owner, uint32_t action, uint32_t polarity);

/* Open. The source gives the ticks: 1 the board's clock or the pixel clock, 2 50 MHz, 3 100 kHz. The third generation
   takes only 2. */
int32_t grabixuCameraActionPGSetSource(uint32_t id, uint32_t owner, uint32_t action, uint32_t source);
int32_t grabixuCameraActionPGSetMinWaveformTicks(uint32_t id, uint32_t owner, uint32_t action, uint32_t ticks);
int32_t grabixuCameraActionPGSetCaptureFollowsPG(uint32_t id, uint32_t owner, uint32_t action, uint8_t follows);

int32_t grabixuCameraActionPGGetSource(uint32_t id, uint32_t owner, uint32_t action, uint32_t* source);
int32_t grabixuCameraActionPGGetMinWaveformTicks(uint32_t id, uint32_t owner, uint32_t action, uint32_t* ticks);
int32_t grabixuCameraActionPGGetCaptureFollowsPG(uint32_t id, uint32_t owner, uint32_t action, uint8_t* follows);

/* The ticks are no longer programmed, though they can still be read. */
int32_t grabixuCameraActionPGClearMinWaveformTicks(uint32_t id, uint32_t owner, uint32_t action);

/* Only a line with an initial state gets a waveform. Unless they are set, that state reads as low and the idle state as
   undriven. */
enum { GRABIX_PG_LINE_HIGH = 2, GRABIX_PG_LINE_LOW = 3, GRABIX_PG_LINE_UNDRIVEN = 4 };
int32_t grabixuCameraActionPGSetInitialState(uint32_t id, uint32_t owner, uint32_t action, uint32_t line,
                                             uint32_t state);
int32_t grabixuCameraActionPGSetIdleState(uint32_t id, uint32_t owner, uint32_t action, uint32_t line, uint32_t state);
int32_t grabixuCameraActionPGGetInitialState(uint32_t id, uint32_t owner, uint32_t action, uint32_t line,
                                             uint32_t* state);
int32_t grabixuCameraActionPGGetIdleState(uint32_t id, uint32_t owner, uint32_t action, uint32_t line, uint32_t* state);

/* Open. The lines that have an initial state: their count when the array is NULL, else only their numbers. */
int32_t grabixuCameraActionPGGetCtrlLinesInAction(uint32_t id, uint32_t owner, uint32_t action, uint32_t* count,
                                                  uint32_t* lines);

/* Open. Each of a line's expressions gives the ticks until its next change of level. With more than 32 the action fails
   when it runs. Deleting them takes the line's states too. */
int32_t grabixuCameraActionPGCreateExpression(uint32_t id, uint32_t owner, uint32_t action, uint32_t line,
                                              uint32_t* newId);
int32_t grabixuCameraActionPGDeleteExpressions(uint32_t id, uint32_t owner, uint32_t action, uint32_t line);

/* The ids may be NULL. */
int32_t grabixuCameraActionPGGetExpressionIds(uint32_t id, uint32_t owner, uint32_t action, uint32_t line,
                                              uint32_t* count, uint32_t* ids);

/* Open. Appends a term: a number, or the name of a numeric attribute for its raw value. An expression is worked out
   from 0 and from left to right, in unsigned numbers that wrap. Another operator is GRABIX_ERROR_OUT_OF_MEMORY. */
enum { GRABIX_PG_PLUS = 0, GRABIX_PG_MINUS = 1, GRABIX_PG_MULTIPLIES = 2, GRABIX_PG_DIVIDES = 3 };
int32_t grabixuCameraActionPGAddExpressionNumeric(uint32_t id, uint32_t owner, uint32_t action, uint32_t line,
                                                  uint32_t expression, uint32_t op, uint32_t value);
int32_t grabixuCameraActionPGAddExpressionString(uint32_t id, uint32_t owner, uint32_t action, uint32_t line,
                                                 uint32_t expression, uint32_t op, const char* attributeName);

/* A division by 0 is GRABIX_ERROR_PG_INVALID, and a name of no numeric attribute GRABIX_ERROR_BAD_CAMERA_ATTRIBUTE. */
int32_t grabixuCameraActionPGExpressionGetValue(uint32_t id, uint32_t owner, uint32_t action, uint32_t line,
                                                uint32_t expression, uint32_t* value);

enum { GRABIX_PG_OPERAND_NUMBER = 0, GRABIX_PG_OPERAND_NAME = 1 };
int32_t grabixuCameraActionPGExpressionGetNumOperations(uint32_t id, uint32_t owner, uint32_t action, uint32_t line,
                                                        uint32_t expression, uint32_t* count);
int32_t grabixuCameraActionPGExpressionGetType(uint32_t id, uint32_t owner, uint32_t action, uint32_t line,
                                               uint32_t expression, uint32_t index, uint32_t* kind);

/* A term by its index; past the end these two succeed and write nothing. The value of a name is the attribute's, and
   the name of a number is empty. The name may be NULL, and then only its length is written. */
int32_t grabixuCameraActionPGExpressionGetNumericOperation(uint32_t id, uint32_t owner, uint32_t action, uint32_t line,
                                                           uint32_t expression, uint32_t index, uint32_t* op,
                                                           uint32_t* value);
int32_t grabixuCameraActionPGExpressionGetStringOperation(uint32_t id, uint32_t owner, uint32_t action, uint32_t line,
                                                          uint32_t expression, uint32_t index, uint32_t* op,
                                                          uint32_t* length, char* name);

/* ---- Serial actions -----------------------------------------------------------------------------------------------

   They send a command, read the answer if a response is expected, and wait for the delay. A wrong answer is
   GRABIX_ERROR_SERIAL_PORT, of which grabixuShowSerialError tells more. The owner may be GRABIX_DEFAULT_ACTIONS.

   Command and response are texts with the escape codes \r, \n, \\, \(, \) and \x41. Where the owner is a numeric
   attribute, one template in each stands for its raw value: "%2r" for two bytes, the highest first ("%^2r" the lowest
   first, "%02r" filled with zero bytes and not with blanks), or an integer conversion of printf's, such as "%04X".
   Behind a template with r the text ends before the first line feed. */

/* Open. At most so many characters of the text. */
int32_t grabixuCameraActionSerialSetCommand(uint32_t id, uint32_t owner, uint32_t action, const char* text,
                                            uint32_t length);
int32_t grabixuCameraActionSerialSetResponse(uint32_t id, uint32_t owner, uint32_t action, const char* text,
                                             uint32_t length);

/* As they were written. The text may be NULL. */
int32_t grabixuCameraActionSerialGetCommand(uint32_t id, uint32_t owner, uint32_t action, uint32_t* length, char* text);
int32_t grabixuCameraActionSerialGetResponse(uint32_t id, uint32_t owner, uint32_t action, uint32_t* length,
                                             char* text);

/* Open, all three. */
int32_t grabixuCameraActionSerialSetDelay(uint32_t id, uint32_t owner, uint32_t action, int32_t milliseconds);
int32_t grabixuCameraActionSerialGetDelay(uint32_t id, uint32_t owner, uint32_t action, int32_t* milliseconds);
int32_t grabixuCameraActionSerialClearDelay(uint32_t id, uint32_t owner, uint32_t action);

/* From a text with escape codes to bytes, which are never more, and back, with up to four characters a byte. The last
   argument returns the length of the result. If it wasn't 0 before, a zero byte follows the result. */
int32_t grabixuCameraActionSerialConvertEscapeCodes(const char* text, uint32_t textLength, uint8_t* bytes,
                                                    uint32_t* count);
int32_t grabixuCameraActionSerialCreateEscapeCodes(const uint8_t* bytes, uint32_t count, char* text,
                                                   uint32_t* textLength);

#ifdef __cplusplus
}
#endif

#endif
