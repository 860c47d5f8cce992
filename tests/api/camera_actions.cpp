// The actions of a camera description: their effects on the board and the camera, and the functions for tools that edit
// them.
#include "tests/support/camera_test.h"

using namespace std::string_literals;

namespace {

using Waveform = std::array<u32, 32>;

class CameraActions : public CameraDescriptionTest {
protected:
    u32 addCommand(u32 owner, const std::string& command, const std::string& response = "") const
    {
        const u32 action = ask(grabixuCameraActionSerialCreate, owner);
        tell(grabixuCameraActionSerialSetCommand, owner, action, command.c_str(), command.size());
        tell(grabixuCameraActionSerialSetResponse, owner, action, response.c_str(), response.size());
        return action;
    }

    struct Term {
        u32 op;
        u32 number = 0;
        const char* name = nullptr;
    };
    u32 addExpression(u32 owner, u32 action, u32 line, const std::vector<Term>& terms) const
    {
        const u32 expression = ask(grabixuCameraActionPGCreateExpression, owner, action, line);
        for (const Term& term : terms) {
            if (term.name)
                tell(grabixuCameraActionPGAddExpressionString, owner, action, line, expression, term.op, term.name);
            else
                tell(grabixuCameraActionPGAddExpressionNumeric, owner, action, line, expression, term.op, term.number);
        }
        return expression;
    }

    i32 initialize() const { return grabixuChangeExecutionState(session, GRABIX_STATE_CAMERA_INITIALIZED); }
};

} // namespace

// ---- Serial actions -----------------------------------------------------------------------------------------------

TEST_F(CameraActions, SendTheCommandsOfActiveAttributesBeforeEachSnap)
{
    const u32 gain = addNumeric("Gain", 7), mode = ask(grabixuCameraAttributeStringCreate, "Mode");
    const u32 slow = ask(grabixuCameraAttributeStringCreateValue, mode, "Slow");
    const u32 fast = ask(grabixuCameraAttributeStringCreateValue, mode, "Fast");
    tell(grabixuConnectCameraAttributes, mode, gain, fast);
    addCommand(gain, R"(G%2r\r)", R"(G=%d\r)");
    addCommand(slow, "slow;");
    addCommand(fast, "fast%d;");
    addCommand(mode, "mode;");
    addCommand(GRABIX_DEFAULT_ACTIONS, R"(\x00%d;)");
    setCamera({.framesPerSecond = 0, .serialAnswers = {{"G\x01\x2C\r", "G=300\r"}}});

    tell(imgSetCameraAttributeString, "Mode", "slow");
    EXPECT_EQ(snapAndGetSerialBytes(session), "\0%d;mode;slow;"s);
    tell(imgSetCameraAttributeString, "Mode", "FAST");
    tell(imgSetCameraAttributeNumeric, "Gain", 300);
    for (int time = 0; time < 2; ++time) EXPECT_EQ(snapAndGetSerialBytes(session), "\0%d;mode;fast%d;G\x01\x2C\r"s);

    goTo(GRABIX_STATE_OPEN);
    set(IMG_ATTR_SERIAL_DISABLED, 1);
    EXPECT_EQ(snapAndGetSerialBytes(session), "");
}

TEST_F(CameraActions, ReportAWrongAnswerAfterTheirDelay)
{
    const u32 action = addCommand(GRABIX_DEFAULT_ACTIONS, R"(A\x01\r)", R"(OK\r)");
    tell(grabixuCameraActionSerialSetDelay, GRABIX_DEFAULT_ACTIONS, action, 30);
    addCommand(GRABIX_DEFAULT_ACTIONS, "never sent");
    setCamera({.serialAnswers = {{"A\x01\r", "NO\n"}}});
    const auto begin = std::chrono::steady_clock::now();
    EXPECT_EQ(snapAndGetSerialBytes(session, GRABIX_ERROR_SERIAL_PORT), "A\x01\r");
    EXPECT_GE(std::chrono::steady_clock::now() - begin, std::chrono::milliseconds(30));

    const std::string whole = "Command Sent: A\\x01\\r\nExpected Response: OK\\r\nActual Response: NO\\n";
    EXPECT_EQ(ask(grabixuShowSerialError, nullptr), whole.size() + 1);
    for (const u32 capacity : {0u, 4u, 100u}) {
        std::string text(100, '.');
        u32 size = capacity;
        tell(grabixuShowSerialError, text.data(), &size);
        const std::string expected = capacity == 0 ? "" : whole.substr(0, capacity - 1) + '\0';
        EXPECT_EQ(size, expected.size());
        EXPECT_EQ(text, expected + std::string(100 - size, '.'));
    }
    u32 size = 0;
    EXPECT_EQ(grabixuShowSerialError(0, nullptr, &size), GRABIX_ERROR_DEVICE_UNSUPPORTED);
    EXPECT_EQ(grabixuShowSerialError(session, nullptr, nullptr), GRABIX_ERROR_NULL_POINTER);

    // A negative delay counts as 0.
    goTo(GRABIX_STATE_OPEN);
    tell(grabixuCameraActionSerialSetDelay, GRABIX_DEFAULT_ACTIONS, action, -1);
    setCamera({.serialAnswers = {{"A\x01\r", "OK\r"}}});
    EXPECT_EQ(snapAndGetSerialBytes(session), "A\x01\rnever sent");
}

TEST_F(CameraActions, ReturnTheirCommandsToTools)
{
    const u32 action = ask(grabixuCameraActionSerialCreate, 0);
    tell(grabixuCameraActionSerialSetCommand, 0, action, R"(a\rb)", 3);
    tell(grabixuCameraActionSerialSetResponse, 0, action, "ok", 1000);
    char text[8];
    u32 length = 0;
    tell(grabixuCameraActionSerialGetCommand, 0, action, &length, text);
    EXPECT_STREQ(text, R"(a\r)");
    tell(grabixuCameraActionSerialGetResponse, 0, action, &length, nullptr);
    EXPECT_EQ(length, 2);
    tell(grabixuCameraActionSerialSetDelay, 0, action, 9);
    EXPECT_EQ(ask<i32>(grabixuCameraActionSerialGetDelay, 0, action), 9);
    tell(grabixuCameraActionSerialClearDelay, 0, action);
    EXPECT_EQ(ask<i32>(grabixuCameraActionSerialGetDelay, 0, action), 0);
}

TEST(CameraEscapeCodes, AreTerminatedOnlyOnRequest)
{
    Bytes bytes(4, untouched);
    u32 count = 0;
    EXPECT_EQ(grabixuCameraActionSerialConvertEscapeCodes(R"(\x00A\n and more)", 7, bytes.data(), &count), 0);
    EXPECT_EQ(bytes, (Bytes{0, 'A', '\n', untouched}));
    EXPECT_EQ(count, 3);

    std::string text(9, '.');
    u32 length = 1;
    EXPECT_EQ(grabixuCameraActionSerialCreateEscapeCodes(bytes.data(), count, text.data(), &length), 0);
    EXPECT_EQ(text, "\\x00A\\n\0."s);
    EXPECT_EQ(length, 7);
    EXPECT_EQ(grabixuCameraActionSerialCreateEscapeCodes(nullptr, 1, text.data(), &length), GRABIX_ERROR_NULL_POINTER);
    EXPECT_EQ(grabixuCameraActionSerialConvertEscapeCodes("a", 1, bytes.data(), nullptr), GRABIX_ERROR_NULL_POINTER);
}

// ---- All kinds of actions -----------------------------------------------------------------------------------------

TEST_F(CameraActions, CanBeListedMovedAndDeleted)
{
    const u32 owner = addNumeric("Gain", 0);
    const u32 made[] = {ask(grabixuCameraActionClockCreate, owner), ask(grabixuCameraActionInterfaceCreate, owner),
                        ask(grabixuCameraActionPGCreate, owner), ask(grabixuCameraActionSerialCreate, owner)};
    tell(grabixuCameraActionMove, owner, made[3], 0);
    tell(grabixuCameraActionDelete, owner, made[1]);
    tell(grabixuCameraActionDelete, owner, made[1]);
    EXPECT_EQ(grabixuCameraActionMove(session, owner, made[1], 0), GRABIX_ERROR_NULL_POINTER);
    EXPECT_EQ(ask(grabixuCameraActionGetIndex, owner, made[2]), 2);
    EXPECT_EQ(ask(grabixuCameraActionGetIndex, GRABIX_DEFAULT_ACTIONS, made[2]), 0xFFFFFFFF);

    u32 count = 0, ids[4];
    tell(grabixuCameraAttributeGetActionIds, owner, &count, ids);
    std::vector<u32> kinds;
    for (u32 i = 0; i < count; ++i) kinds.push_back(ask(grabixuCameraActionGetType, owner, ids[i]));
    EXPECT_EQ(kinds,
              (std::vector<u32>{GRABIX_CAMERA_ACTION_SERIAL, GRABIX_CAMERA_ACTION_CLOCK, GRABIX_CAMERA_ACTION_PG}));
}

// ---- Interface actions --------------------------------------------------------------------------------------------

TEST_F(CameraActions, ChangeOnlyInterfacesOfTheirBoardType)
{
    const u32 mode = ask(grabixuCameraAttributeStringCreate, "Mode");
    const u32 type = get(IMG_ATTR_INTERFACE_TYPE);
    const struct {
        const char* value;
        std::optional<u32> type;
        u32 setting, result;
    } cases[] = {{"any", {}, 111, 111}, {"another", type + 1, 222, 111}, {"this", type, 333, 333}};
    for (const auto& c : cases) {
        const u32 value = ask(grabixuCameraAttributeStringCreateValue, mode, c.value);
        const u32 action = ask(grabixuCameraActionInterfaceCreate, value);
        tell(grabixuCameraActionInterfaceAddSetting, value, action, IMG_ATTR_FRAMEWAIT_MSEC, c.setting);
        if (c.type) tell(grabixuCameraActionInterfaceSetInterfaceType, value, action, *c.type);
        EXPECT_EQ(ask(grabixuCameraActionInterfaceGetInterfaceType, value, action), c.type.value_or(0));
    }
    for (const auto& c : cases) {
        tell(imgSetCameraAttributeString, "Mode", c.value);
        EXPECT_EQ(get(IMG_ATTR_FRAMEWAIT_MSEC), c.result) << c.value;
    }
}

TEST_F(CameraActions, SetTheTapLayoutOfTheCamera)
{
    constexpr u32 adjacent = 3, stacked = 5;
    const u32 owner = addNumeric("Gain", 0), action = ask(grabixuCameraActionInterfaceCreate, owner);
    for (const u32 tap : {0, 1})
        tell(grabixuCameraActionInterfaceAddOldStyleTapPosition, owner, action, tap, GRABIX_TAP_POSITION_NORMAL);
    for (const auto& [isStacked, layout] : {std::pair(1, stacked), {0, adjacent}}) {
        tell(grabixuCameraActionInterfaceAddOldStyleTapIsStacked, owner, action, isStacked);
        EXPECT_EQ(initialize(), 0);
        EXPECT_EQ(get(IMG_ATTR_TAP_DEMYSTIFY_TYPE), layout);
        goTo(GRABIX_STATE_OPEN);
    }
}

TEST_F(CameraActions, ReturnTheirSettingsToTools)
{
    const u32 owner = addNumeric("Gain", 0), action = ask(grabixuCameraActionInterfaceCreate, owner);
    tell(grabixuCameraActionInterfaceAddSetting, owner, action, IMG_ATTR_LUT, 1);
    tell(grabixuCameraActionInterfaceAddSetting, owner, action, IMG_ATTR_CONFIG_DELAY, 1);
    tell(grabixuCameraActionInterfaceAddSettingString, owner, action, IMG_ATTR_CAMERA_MODEL, "a");
    tell(grabixuCameraActionInterfaceAddSettingBool32, owner, action, IMG_ATTR_LINESCAN, 5);
    tell(grabixuCameraActionInterfaceAddSettingRect, owner, action, IMG_ATTR_CONFIG_DELAY, 10, 20, 100, 200);
    tell(grabixuCameraActionInterfaceDeleteSetting, owner, action, IMG_ATTR_LUT);
    EXPECT_EQ(ask(grabixuCameraActionInterfaceGetNumKeys, owner, action), 3);
    EXPECT_EQ(ask(grabixuCameraActionInterfaceGetKey, owner, action, 0), IMG_ATTR_CONFIG_DELAY);
    using Six = std::array<u32, 6>;
    EXPECT_EQ(ask<Six>(grabixuCameraActionInterfaceGetSetting, owner, action, 0), (Six{20, 200, 10, 100, 220, 110}));
    EXPECT_EQ(ask<Six>(grabixuCameraActionInterfaceGetSetting, owner, action, 2), (Six{5}));

    u32 kept = 7;
    EXPECT_EQ(grabixuCameraActionInterfaceGetSetting(session, owner, action, 1, &kept), GRABIX_ERROR_NULL_POINTER);
    EXPECT_EQ(grabixuCameraActionInterfaceGetKey(session, owner, action, 3, &kept), GRABIX_ERROR_NULL_POINTER);
    EXPECT_EQ(kept, 7);
    EXPECT_EQ(grabixuCameraActionInterfaceAddOldStyleTapPosition(session, owner, action, 8, 1),
              GRABIX_ERROR_NULL_POINTER);
    EXPECT_EQ(initialize(), GRABIX_ERROR_INVALID_ATTRIBUTE); // IMG_ATTR_CONFIG_DELAY isn't a rectangle
}

// ---- Pattern-generation actions -----------------------------------------------------------------------------------

TEST_F(CameraActions, EvaluateExpressionsFromLeftToRight)
{
    addNumeric("Exposure", 5);
    addNumeric("Gain", 0);
    ask(grabixuCameraAttributeStringCreate, "Mode");
    const u32 action = ask(grabixuCameraActionPGCreate, 0);
    const struct {
        std::vector<Term> terms;
        u32 value;
        i32 error = 0;
    } cases[] = {
        {{}, 0},
        {{{GRABIX_PG_PLUS, 10}, {GRABIX_PG_PLUS, 0, "exposure"}, {GRABIX_PG_MULTIPLIES, 2}, {GRABIX_PG_DIVIDES, 4}}, 7},
        {{{GRABIX_PG_PLUS, 5}, {GRABIX_PG_MINUS, 7}}, 4294967294},
        {{{GRABIX_PG_PLUS, 100}, {GRABIX_PG_DIVIDES, 0, "Gain"}}, 0, GRABIX_ERROR_PG_INVALID},
        {{{GRABIX_PG_PLUS, 0, "Mode"}, {GRABIX_PG_PLUS, 1}, {GRABIX_PG_PLUS, 0, "Exposure"}},
         1,
         GRABIX_ERROR_BAD_CAMERA_ATTRIBUTE},
    };
    for (const auto& c : cases) {
        const u32 expression = addExpression(0, action, 7, c.terms);
        u32 value = 99;
        EXPECT_EQ(grabixuCameraActionPGExpressionGetValue(session, 0, action, 7, expression, &value), c.error);
        EXPECT_EQ(value, c.value);
    }
}

TEST_F(CameraActions, ProgramThePatternGenerator)
{
    const u32 owner = addNumeric("Exposure", 500), action = ask(grabixuCameraActionPGCreate, owner);
    tell(grabixuCameraActionPGSetMode, owner, action, 1);
    tell(grabixuCameraActionPGSetGate, owner, action, GRABIX_GATE_EXTERNAL_LINE);
    tell(grabixuCameraActionPGSetGatePolarity, owner, action, GRABIX_ACTIVE_LOW);
    tell(grabixuCameraActionPGSetMinWaveformTicks, owner, action, 5000);
    tell(grabixuCameraActionPGSetCaptureFollowsPG, owner, action, 0);
    tell(grabixuCameraActionPGSetInitialState, owner, action, 1, GRABIX_PG_LINE_HIGH);
    tell(grabixuCameraActionPGSetIdleState, owner, action, 2, GRABIX_PG_LINE_HIGH);
    for (const u32 line : {1, 2}) {
        addExpression(owner, action, line, {{GRABIX_PG_PLUS, 10}});
        addExpression(owner, action, line, {{GRABIX_PG_PLUS, 0, "Exposure"}});
    }
    ASSERT_EQ(initialize(), 0);
    EXPECT_EQ(get(IMG_ATTR_PG_MODE), 1);
    EXPECT_EQ(get(IMG_ATTR_PG_GATE), GRABIX_GATE_EXTERNAL_LINE);
    EXPECT_EQ(get(IMG_ATTR_PG_GATE_POLARITY), GRABIX_ACTIVE_LOW);
    EXPECT_EQ(get(IMG_ATTR_PG_MIN_WAVEFORM_TICKS), 5000);
    EXPECT_EQ(get(IMG_ATTR_CAPTURE_FOLLOWS_PG), 0);
    EXPECT_EQ(get(IMG_ATTR_PG_LINE1_INITIAL_STATE), GRABIX_PG_LINE_HIGH);
    EXPECT_EQ(get(IMG_ATTR_PG_LINE2_IDLE_STATE), GRABIX_PG_LINE_HIGH);
    // Line 2 has no initial state, so it gets no waveform.
    EXPECT_EQ(ask<Waveform>(imgGetAttribute, IMG_ATTR_PG_LINE2_WAVEFORM), Waveform{});

    // The waveform changes with the attribute, but the gate keeps the value that the application has set.
    set(IMG_ATTR_PG_GATE, GRABIX_GATE_NONE);
    tell(imgSetCameraAttributeNumeric, "Exposure", 600);
    EXPECT_EQ(ask<Waveform>(imgGetAttribute, IMG_ATTR_PG_LINE1_WAVEFORM), (Waveform{10, 600}));
    EXPECT_EQ(get(IMG_ATTR_PG_GATE), GRABIX_GATE_NONE);

    // An action sets the gate only when it runs for the first time. The action of the copied attribute hasn't run yet.
    goTo(GRABIX_STATE_OPEN);
    ask(grabixuCameraAttributeCopy, owner);
    ASSERT_EQ(initialize(), 0);
    EXPECT_EQ(get(IMG_ATTR_PG_GATE), GRABIX_GATE_EXTERNAL_LINE);
}

TEST_F(CameraActions, StopAtALineWithTooManyTransitions)
{
    const u32 action = ask(grabixuCameraActionPGCreate, 0);
    tell(grabixuCameraActionPGSetInitialState, 0, action, 0, GRABIX_PG_LINE_LOW);
    for (int i = 0; i < 32; ++i) addExpression(0, action, 0, {{GRABIX_PG_PLUS, 10}});
    EXPECT_EQ(initialize(), 0);
    goTo(GRABIX_STATE_OPEN);
    addExpression(0, action, 0, {{GRABIX_PG_PLUS, 10}});
    tell(grabixuCameraActionPGSetIdleState, 0, action, 1, GRABIX_PG_LINE_HIGH);
    EXPECT_EQ(initialize(), GRABIX_ERROR_PG_TRANSITION_LIMIT);
    EXPECT_EQ(ask<Waveform>(imgGetAttribute, IMG_ATTR_PG_LINE0_WAVEFORM).back(), 10);
    EXPECT_EQ(get(IMG_ATTR_PG_LINE1_IDLE_STATE), GRABIX_PG_LINE_UNDRIVEN);
}

TEST_F(CameraActions, ReturnTheirPatternsToTools)
{
    addNumeric("Gain", 42);
    const u32 action = ask(grabixuCameraActionPGCreate, 0);
    tell(grabixuCameraActionPGSetSource, 0, action, 3);
    tell(grabixuCameraActionPGSetCaptureFollowsPG, 0, action, 2);
    tell(grabixuCameraActionPGSetMinWaveformTicks, 0, action, 9);
    tell(grabixuCameraActionPGClearMinWaveformTicks, 0, action);
    EXPECT_EQ(ask(grabixuCameraActionPGGetSource, 0, action), 3);
    EXPECT_EQ(ask<u8>(grabixuCameraActionPGGetCaptureFollowsPG, 0, action), 1);
    EXPECT_EQ(ask(grabixuCameraActionPGGetMinWaveformTicks, 0, action), 9);

    const u32 expression = addExpression(0, action, 3, {{GRABIX_PG_MINUS, 8}, {GRABIX_PG_DIVIDES, 0, "Gain"}});
    EXPECT_EQ(grabixuCameraActionPGAddExpressionNumeric(session, 0, action, 3, expression, 4, 1),
              GRABIX_ERROR_OUT_OF_MEMORY);
    EXPECT_EQ(grabixuCameraActionPGAddExpressionNumeric(session, 0, action, 2, expression, 0, 1),
              GRABIX_ERROR_NULL_POINTER);
    EXPECT_EQ(grabixuCameraActionPGAddExpressionNumeric(session, 0, action, 8, expression, 0, 1),
              GRABIX_ERROR_PG_BAD_LINE);
    u32 count = 0, op = 0, length = 0, state = 0;
    char name[8] = "";
    EXPECT_EQ(ask(grabixuCameraActionPGGetExpressionIds, 0, action, 3, &count), expression);
    EXPECT_EQ(ask(grabixuCameraActionPGExpressionGetNumOperations, 0, action, 3, expression), 2);
    EXPECT_EQ(ask(grabixuCameraActionPGExpressionGetType, 0, action, 3, expression, 0), GRABIX_PG_OPERAND_NUMBER);
    EXPECT_EQ(ask(grabixuCameraActionPGExpressionGetType, 0, action, 3, expression, 1), GRABIX_PG_OPERAND_NAME);
    EXPECT_EQ(grabixuCameraActionPGExpressionGetType(session, 0, action, 3, expression, 2, &op),
              GRABIX_ERROR_NULL_POINTER);
    EXPECT_EQ(ask(grabixuCameraActionPGExpressionGetNumericOperation, 0, action, 3, expression, 1, &op), 42);
    EXPECT_EQ(ask(grabixuCameraActionPGExpressionGetNumericOperation, 0, action, 3, expression, 0, &op), 8);
    EXPECT_EQ(ask(grabixuCameraActionPGExpressionGetNumericOperation, 0, action, 3, expression, 2, &op), 0);
    EXPECT_EQ(op, GRABIX_PG_MINUS);
    for (const u32 index : {1, 2})
        tell(grabixuCameraActionPGExpressionGetStringOperation, 0, action, 3, expression, index, &op, &length, name);
    EXPECT_EQ(std::tuple(op, length, std::string(name)), std::tuple(GRABIX_PG_DIVIDES, 4, "Gain"));

    for (const u32 line : {0, 3, 7}) tell(grabixuCameraActionPGSetInitialState, 0, action, line, GRABIX_PG_LINE_HIGH);
    tell(grabixuCameraActionPGDeleteExpressions, 0, action, 3);
    tell(grabixuCameraActionPGGetExpressionIds, 0, action, 3, &count, nullptr);
    EXPECT_EQ(count, 0);
    std::array<u32, 3> lines = {9, 9, 9};
    tell(grabixuCameraActionPGGetCtrlLinesInAction, 0, action, &count, lines.data());
    EXPECT_EQ(lines, (std::array<u32, 3>{0, 7, 9}));
    tell(grabixuCameraActionPGGetCtrlLinesInAction, 0, action, &count, nullptr);
    EXPECT_EQ(count, 2);
    EXPECT_EQ(ask(grabixuCameraActionPGGetInitialState, 0, action, 7), GRABIX_PG_LINE_HIGH);
    EXPECT_EQ(ask(grabixuCameraActionPGGetInitialState, 0, action, 3), GRABIX_PG_LINE_LOW);
    EXPECT_EQ(grabixuCameraActionPGGetMaxNumLines(&count), 0);
    EXPECT_EQ(grabixuCameraActionPGGetIdleState(session, 0, action, count, &state), GRABIX_ERROR_PG_BAD_LINE);
    EXPECT_EQ(state, GRABIX_PG_LINE_UNDRIVEN);
}
