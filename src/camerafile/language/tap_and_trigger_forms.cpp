// The statements that stand for more than attributes: a section's taps and its triggers.
#include <algorithm>

#include "camerafile/language/forms.h"
#include "platform/text.h"

namespace camerafile::forms {

namespace {

const char* const highestTap = "7";

bool isSimultaneousCount(std::size_t taps)
{
    return taps == 2 || taps == 4 || taps == 8;
}

// A lane that the language has no number for counts as the tap's own.
u32 laneToWrite(u32 tap, u32 firstDataLane)
{
    return firstDataLane < maxTaps ? firstDataLane : tap;
}

bool countsLanes(u32 position)
{
    return position >= tapQuadHorizontal1 && position <= tapOctHorizontal8;
}

struct TapBody {
    u32 position = tapUnused, direction = 0;
};

u32 readTapStart(TokenReader& in)
{
    in.open();
    const u32 side = in.word(leftOrRight);
    if (in.accept(")")) refuse("Missing top/bottom information for the tap start");
    in.separator();
    const u32 edge = in.word(topOrBottom);
    in.close();
    return side + edge;
}

TapBody readTapBody(TokenReader& in)
{
    TapBody body;
    in.expect("{", openBrace);
    if (in.accept("Position")) {
        body.position = in.wordValue(tapPositions);
        if (in.accept("}")) refuse("Missing tap start information");
        if (in.accept("Position")) refuse("Tap position may be set only once");
        in.expect("Start", {"Premature end of file.  Expected Start", "Expected Start.  Found \"%s\""});
        body.direction = readTapStart(in);
    } else {
        in.expect("Start", openBrace);
        body.direction = readTapStart(in);
        if (in.accept("}")) refuse("Missing tap position information");
        if (in.accept("Start")) refuse("Tap start may be set only once");
        in.expect("Position", {"Premature end of file.  Expected Position", "Expected Position.  Found \"%s\""});
        body.position = in.wordValue(tapPositions);
    }
    in.expect("}", closeBrace);
    return body;
}

// How far a position is from the first of its series.
std::optional<u32> placeInSeries(u32 position)
{
    if (position > tapOctHorizontal8) return std::nullopt;
    for (const u32 first :
         {tapOctHorizontal1, tapQuadVertical1, tapQuadHorizontal1, tapQuadTopLeft, tapHalfLeft, tapHalfTop})
        if (position >= first) return position - first;
    return std::nullopt;
}

// The statement's number is the lane, and the tap follows from the position or else from the order of the statements.
// Only where the position tells the lane, the number is the tap.
void readTap(Input from, Row)
{
    const u32 number = from.in.integerValue();
    const auto [position, direction] = readTapBody(from.in);
    u32 tap = placeInSeries(position).value_or(from.tapStatements), lane = number;
    if (countsLanes(position)) std::swap(tap, lane);
    ++from.tapStatements;
    if (tap >= maxTaps) refuse("Invalid tap number.  Must be in the range 0 - %s", highestTap);
    if (lane >= maxTaps) refuse("Invalid datalane number.  Must be in the range 0 - %s", highestTap);

    from.section.tapCodes[tap] = position;
    from.section.setValueU32(tapIds[tap].direction, direction);
    if (!from.section.hasBinder(tapIds[tap].firstDataLane)) from.section.setValueU32(tapIds[tap].firstDataLane, lane);
}

void writeTaps(Output to, Row row)
{
    for (u32 tap = 0; tap < maxTaps; ++tap) {
        const u32 position = to.section.tapCodes[tap];
        const u32* direction = to.section.findValue<u32>(tapIds[tap].direction);
        if (!direction || *direction > startsRight + startsAtTop || tapPositions.find(position).empty()) continue;
        const u32* lane = to.section.findValue<u32>(tapIds[tap].firstDataLane);
        const u32 number = countsLanes(position) ? tap : laneToWrite(tap, lane ? *lane : 0);
        to.out.block(formatStatement(row.keyword, formatInteger(number)), [&] {
            const std::string side(leftOrRight.find(*direction & startsRight));
            to.out.statement("Position", tapPositions.find(position));
            to.out.statement("Start", side + ", " + std::string(topOrBottom.find(*direction & startsAtTop)));
        });
    }
}

void readTrigger(Input from, Row)
{
    TokenReader& in = from.in;
    in.refuseUnknownWord("Acquisition trigger data formatted improperly.  Found \"%s\".  Expected the form (TrigType, "
                         "TrigNumber, Polarity, TrigAction, TrigDelay, TrigDelayUnits)");
    TriggerEntry trigger;
    in.open();
    trigger.lineKind = in.word(triggerLineKinds);
    in.separator();
    trigger.line = in.integer();
    in.separator();
    trigger.high = in.word(polarities);
    in.separator();
    trigger.action = TriggerAction{in.word(triggerActions)};
    in.separator();
    trigger.delay = in.number();
    in.separator();
    trigger.delayKind = in.word(delayUnits);
    in.close();
    if (trigger.lineKind == none)
        refuse("Illegal acquisition trigger type.  Found enum value %s.", std::to_string(none));
    from.section.addTrigger(trigger);
}

void writeTriggers(Output to, Row row)
{
    for (const TriggerEntry& trigger : to.section.triggers()) {
        const std::string kind(triggerLineKinds.find(trigger.lineKind)), level(polarities.find(trigger.high));
        const std::string action(triggerActions.find(u32(trigger.action))), units(delayUnits.find(trigger.delayKind));
        if (kind.empty() || trigger.lineKind == none || action.empty()) continue;
        const std::string delay = trigger.delayKind == delayInEncoderSteps
                                      ? std::to_string(truncateToU32(trigger.delay))
                                      : formatNumber(trigger.delay);
        to.out.statement(row.keyword, kind + ", " + std::to_string(trigger.line) + ", " + level + ", " + action + ", " +
                                          delay + ", " + units);
    }
}

} // namespace

constexpr Form tap{readTap, writeTaps};

constexpr Form trigger{readTrigger, writeTriggers};

constexpr Form interlaced{
    [](Input from, Row row) {
        const Bool32 capable(from.in.wordValue(yesNo));
        from.section.setValueBool32(row.id, capable);
        if (capable) readBlock(from, *row.block, row.block->syntax);
    },
    [](Output to, Row row) {
        const Bool32* capable = to.section.findValue<Bool32>(row.id);
        if (!capable) return;
        const std::string head = formatStatement(row.keyword, yesNo.find(!!*capable));
        if (!*capable) return to.out.line(head);
        to.out.blockUnlessEmpty(head, [&] { writeStatements(to, *row.block); });
    },
};

// The keyword is one that a free text follows.
constexpr Form interlacedNow{
    [](Input from, Row row) {
        const std::string text = from.in.textValue(yesNo.expectation);
        const bool yes = equalsIgnoringCase(text, "Yes");
        if (!yes && !equalsIgnoringCase(text, "No")) refuse(yesNo.expectation.found, text);
        from.section.setValueBool32(row.id, yes);
    },
    [](Output to, Row row) {
        if (to.section.stacked || to.section.findValue<Bool32>(row.id))
            to.out.statement(row.keyword, yesNo.find(to.section.stacked || to.section.isTrue(row.id)));
    },
};

// The older way to say FirstInSpace and FirstInTime.
constexpr Form sequential{[](Input from, Row) {
    const u32 field = from.in.wordValue(fieldOrders);
    from.section.setValueU32(IMG_ATTR_START_FIELD, std::min(field, 1u));
    from.section.setValueU32(IMG_ATTR_ACQUIRE_FIELD, field);
}};

constexpr Form simultaneous{
    [](Input from, Row) {
        const std::vector<u32> lanes = from.in.integerListValue();
        if (!isSimultaneousCount(lanes.size()))
            refuse("There should be two, four, or eight taps specified for simultaneous interlacing");
        if (std::ranges::max(lanes) >= maxTaps)
            refuse("Simultaneous interlacing has invalid tap number.  Must be in the range 0 - %s", highestTap);
        for (u32 tap = 0; tap < lanes.size(); ++tap) from.section.setValueU32(tapIds[tap].firstDataLane, lanes[tap]);
        from.section.stacked = true;
    },
    [](Output to, Row row) {
        std::vector<u32> lanes;
        for (u32 tap = 0; to.section.stacked && tap < to.section.countTaps(); ++tap) {
            const u32* lane = to.section.findValue<u32>(tapIds[tap].firstDataLane);
            if (!lane) break;
            lanes.push_back(laneToWrite(tap, *lane));
        }
        if (isSimultaneousCount(lanes.size())) to.out.statement(row.keyword, formatIntegers(lanes));
    },
};

} // namespace camerafile::forms
