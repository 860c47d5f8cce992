#include "camerafile/language/words.h"

#include <algorithm>

#include "camerafile/language/statements.h"
#include "platform/text.h"

namespace camerafile {

namespace {

// isKeyword() finds most keywords through `sectionStatements`. These are the others: the words that a form uses
// although they aren't in its row, and the keywords outside of sections.
constexpr const Words* otherWords[] = {&levels,      &tapPositions,   &leftOrRight, &topOrBottom,
                                       &signalTypes, &triggerActions, &delayUnits,  &cameraTypes};
// clang-format off
constexpr std::string_view otherKeywords[] = {
    "Position", "Start",
    "CameraFile", "Type", "Manufacturer", "Model", "CreationDate", "Description", "InterfaceInfo", "CameraReset",
    "Action", "Interface", "Clock", "Frequency", "ValueFrequency", "FloatValueFrequency",
    "PG", "Timebase", "SourceSkip", "PulseMode", "RepeatSource", "Fixed", "Fill", "Trig", "Line", "Idle",
    "CaptureFollowsPG", "Command", "Response", "Timeout", "Delay", "Checksum",
    "Attribute", "Value", "Integer", "List", "IntList", "Name", "Default", "Min", "Max", "Increment",
    "Display", "Multiplier", "Offset", "Precision", "Units",
};
// clang-format on

bool isIn(const Words* words, std::string_view text)
{
    return words && words != &parityLetters &&
           std::ranges::any_of(words->words, [&](const Word& word) { return equalsIgnoringCase(word.text, text); });
}

bool isIn(const Block* block, std::string_view text)
{
    return block && std::ranges::any_of(block->statements, [&](const Statement& row) {
               return equalsIgnoringCase(row.keyword, text) || isIn(row.words, text) || isIn(row.block, text);
           });
}

} // namespace

std::optional<u32> findCode(std::span<const CodedNumber> numbers, u32 written)
{
    const auto found = std::ranges::find(numbers, written, &CodedNumber::written);
    return found == numbers.end() ? std::nullopt : std::optional(found->code);
}

std::optional<u32> findWritten(std::span<const CodedNumber> numbers, u32 code)
{
    const auto found = std::ranges::find(numbers, code, &CodedNumber::code);
    return found == numbers.end() ? std::nullopt : std::optional(found->written);
}

bool isKeyword(std::string_view word)
{
    return isIn(&sectionStatements, word) ||
           std::ranges::any_of(otherWords, [&](const Words* words) { return isIn(words, word); }) ||
           std::ranges::any_of(otherKeywords, [&](std::string_view other) { return equalsIgnoringCase(other, word); });
}

} // namespace camerafile
