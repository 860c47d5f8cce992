#include "camerafile/language/writer.h"

#include <set>

#include "camerafile/language/parser.h"
#include "camerafile/language/statements.h"
#include "platform/text.h"

namespace camerafile {

namespace {

std::string formatExpression(const PGDurationExpression& expression)
{
    // The lexer skips an operator at the beginning. So leave out a plus, and write a 0 before any other operator.
    const bool startsWithPlus = !expression.terms.empty() && expression.terms.front().op == PGOperator::plus;
    std::string text = startsWithPlus ? "" : "0";
    for (const auto& [op, operand] : expression.terms) {
        if (!text.empty()) text.append(" ").append(operators.find(u32(op))).append(" ");
        const u32* number = std::get_if<u32>(&operand);
        text += number ? std::to_string(*number) : '(' + formatText(std::get<std::string>(operand)) + ')';
    }
    return text;
}

class DocumentWriter {
public:
    DocumentWriter(const CameraFileDocument& document, Status& status) : document_(document), status_(status) {}

    std::string write()
    {
        out_.block(formatStatement("CameraFile", formatNumber(document_.version, 2)), [&] {
            writeHeader();
            for (const InterfaceInfo& section : document_.sections) writeSection(section);
            writeDefaultActions();
            for (const CameraActionList* root : document_.attributes.getRoots()) writeAttribute(*root);
        });
        return out_.takeText();
    }

private:
    void writeHeader()
    {
        if (document_.analog) out_.statement("Type", cameraTypes.find(*document_.analog));
        out_.statement("Manufacturer", formatText(document_.manufacturer));
        out_.statement("Model", formatText(document_.model));
        out_.statement("CreationDate", formatText(document_.creationDate));
        if (!document_.description.empty()) out_.statement("Description", formatText(document_.description));
    }

    // A section without settings still means that the file supports these boards. The parser rejects an empty block, so
    // write a statement that has no effect.
    void writeSection(const InterfaceInfo& section)
    {
        const std::string head = formatStatement("InterfaceInfo", formatInterfaceTypeKey(section.key, status_));
        const auto statements = [&] { writeStatements({out_, section}, sectionStatements); };
        if (!out_.blockUnlessEmpty(head, statements))
            out_.block(head, [&] { out_.statement("QuadratureEncoder", "0"); });
    }

    // ---- Actions --------------------------------------------------------------------------------------------------
    void writeDefaultActions()
    {
        const std::vector<CameraAction>& actions = document_.defaultActions.actions;
        for (const CameraAction& action : actions)
            if (std::holds_alternative<CameraActionPG>(action))
                out_.blockUnlessEmpty("Pattern", [&] { writeAction(action); });
        out_.blockUnlessEmpty("CameraReset", [&] {
            for (const CameraAction& action : actions)
                if (!std::holds_alternative<CameraActionPG>(action)) writeAction(action);
        });
    }

    void writeActions(const CameraActionList& list)
    {
        for (const CameraAction& action : list.actions) writeAction(action);
    }

    void writeAction(const CameraAction& action)
    {
        std::visit([&](const auto& concreteAction) { write(concreteAction); }, action);
    }

    void write(const CameraActionClock& action)
    {
        out_.block("Action (Clock)", [&] {
            if (action.useBoundAttribute)
                out_.line(action.useDisplayedValue ? "FloatValueFrequency" : "ValueFrequency");
            else
                out_.statement("Frequency", formatNumber(action.frequency));
        });
    }

    void write(const CameraActionInterface& action)
    {
        const std::string key = action.isGeneric() ? "Digital" : formatInterfaceTypeKey(action.settings.key, status_);
        out_.block(formatStatement("Action", "Interface, " + key), [&] {
            writeStatements({out_, action.settings}, sectionStatements);
        });
    }

    void write(const CameraActionSerial& action)
    {
        out_.blockUnlessEmpty("Action (Serial)", [&] {
            if (action.commandText) out_.statement("Command", formatSerialText(*action.commandText));
            if (action.responseText) out_.statement("Response", formatSerialText(*action.responseText));
            if (action.timeout) out_.statement("Timeout", std::to_string(*action.timeout));
            if (action.delay) out_.statement("Delay", std::to_string(*action.delay));
            if (action.checksum) out_.statement("Checksum", std::to_string(*action.checksum));
        });
    }

    void write(const CameraActionPG& action)
    {
        out_.blockUnlessEmpty("Action (PG)", [&] {
            for (u32 number = 0; number < action.lines.size(); ++number) writeLine(number, action.lines[number]);
            if (const std::optional<u32> clock = findWritten(patternClocks, action.source.value_or(0)))
                out_.statement("Clock", formatHex(*clock, 2));
            if (action.pulseMode) out_.statement("PulseMode", formatHex(*action.pulseMode, 2));
            if (action.minWaveformTicksSet)
                out_.statement("RepeatSource", "Fixed, " + formatInteger(action.minWaveformTicks));
            if (action.captureFollowsPG) out_.statement("CaptureFollowsPG", yesNo.find(*action.captureFollowsPG));
        });
    }

    void writeLine(u32 number, const PGActionLine& line)
    {
        if (!line.initialState && !line.idleState && line.expressions.empty()) return;
        out_.block(formatStatement("Line", formatInteger(number)), [&] {
            // With `Start`, the action would also replace the waveform of the line. So leave it out if the action only
            // sets the idle level.
            if (line.initialState || !line.expressions.empty())
                out_.statement("Start", levels.find(line.getInitialState()));
            if (line.idleState) out_.statement("Idle", levels.find(*line.idleState));
            std::string expressions;
            for (const PGDurationExpression& expression : line.expressions)
                expressions.append(expressions.empty() ? "" : ", ").append(formatExpression(expression));
            if (!expressions.empty()) out_.line(expressions);
        });
    }

    // ---- Camera attributes ----------------------------------------------------------------------------------------
    void writeAttribute(const CameraActionList& attribute)
    {
        // Tools can nest attributes so deeply that the parser would reject the file, or that this recursion would need
        // too much of the stack.
        constexpr u32 levelsPerAttribute = 3;
        if (out_.level() / levelsPerAttribute * entriesPerAttribute > maxEntries)
            return status_.fail(GRABIX_ERROR_CAMERA_FILE_CORRUPT);
        out_.block(formatStatement("Attribute", formatText(attribute.name)), [&] {
            if (const auto* numeric = dynamic_cast<const CameraAttributeNumeric*>(&attribute))
                out_.block("Value (Integer)", [&] { writeNumeric(*numeric); });
            else
                out_.block("Value (List)", [&] { writeList(static_cast<const CameraAttributeString&>(attribute)); });
        });
    }

    void writeNumeric(const CameraAttributeNumeric& attribute)
    {
        out_.statement("Min", std::to_string(attribute.minimum));
        out_.statement("Max", std::to_string(attribute.maximum));
        out_.statement("Increment", formatInteger(attribute.increment));
        out_.block("Display", [&] {
            if (attribute.offsetFirst) out_.statement("Offset", formatExactNumber(attribute.getOffset()));
            out_.statement("Multiplier", formatExactNumber(attribute.getMultiplier()));
            if (!attribute.offsetFirst) out_.statement("Offset", formatExactNumber(attribute.getOffset()));
            out_.statement("Precision", std::to_string(attribute.precision));
            out_.statement("Units", formatText(attribute.units));
        });
        out_.statement("Default", std::to_string(attribute.defaultValue));
        out_.statement("Current", std::to_string(attribute.current));
        writeActions(attribute);
    }

    void writeList(const CameraAttributeString& attribute)
    {
        // An attribute depends on the name of a value, and not on its id. If two values have the same name, write the
        // attribute only for the first one. Otherwise, the number of its copies would double each time the file is
        // saved.
        std::set<std::string> names;
        for (const CameraActionList& value : attribute.values)
            out_.block(formatStatement("Name", formatText(value.name)), [&] {
                writeActions(value);
                if (!names.insert(toLowerCase(value.name)).second) return;
                for (const auto* child : document_.attributes.getChildren(attribute.getId(), value.name, status_))
                    writeAttribute(*child);
            });
        writeActions(attribute);
        out_.statement("Default", formatText(attribute.defaultValue));
        out_.statement("Current", formatText(attribute.current));
    }

    const CameraFileDocument& document_;
    Status& status_;
    TextWriter out_;
};

} // namespace

std::string writeCameraFile(const CameraFileDocument& document, Status& status)
{
    if (status.failed()) return {};
    std::string text = DocumentWriter(document, status).write();
    if (status.failed()) return {};
    CameraFileDocument readBack(0);
    if (const ParseResult result = parseCameraFile(readBack, text); !result.accepted)
        status.fail(result.outOfMemory ? GRABIX_ERROR_OUT_OF_MEMORY : GRABIX_ERROR_CAMERA_FILE_CORRUPT);
    return text;
}

} // namespace camerafile
