// The words that statements accept in their parentheses, and the numbers that the words stand for.
#pragma once

#include <initializer_list>
#include <optional>
#include <span>
#include <string_view>

#include "camerafile/description/interface_info.h"
#include "device/signals/pattern_lines.h"

namespace camerafile {

// The error messages for an unexpected token. %s is replaced by the token.
//
// Compatibility: applications can see these messages, so the mistakes in them must stay.
struct Expectation {
    const char* atEnd;                 // if the file ends here
    const char* found;                 // for all tokens without a message of their own
    const char* unknownWord = nullptr; // for a word that isn't a keyword; if nullptr, `found` is used
    const char* missing = nullptr;     // for a closing parenthesis; if nullptr, `found` is used
};

// clang-format off
inline constexpr Expectation
    openParenthesis{"Premature end of file.  Expected '('", "Expected '('.  Found %s"},
    closeParenthesis{"Premature end of file.  Expected ')'", "Expected ')'.  Found %s"},
    openBrace{"Premature end of file.  Expected '{'", "Expected '{'.  Found %s"},
    closeBrace{"Missing one or more '}' at the end of the file", "Expected '}'.  Found %s"},
    comma{"Premature end of file.  Expected ','", "Expected ','.  Found %s"};
// clang-format on

struct Word {
    std::string_view text; // the writer uses this spelling; the parser ignores case
    u32 code = 0;
};

// A list with a fixed capacity, which is enough for the longest table below. So all tables can be constants of the same
// type.
class WordList {
public:
    constexpr WordList(std::initializer_list<Word> words)
    {
        for (const Word& word : words) words_[size_++] = word;
    }
    constexpr const Word* begin() const { return words_.data(); }
    constexpr const Word* end() const { return begin() + size_; }

private:
    std::array<Word, 27> words_{};
    std::size_t size_ = 0;
};

// Compatibility: lists without messages of their own have `openParenthesis`, so a wrong word is reported as if the '('
// before it were missing.
struct Words {
    WordList words;
    Expectation expectation;
    std::string_view fallback; // written for all other numbers; if it is empty, the statement is left out

    constexpr std::string_view find(u32 code) const
    {
        for (const Word& word : words)
            if (word.code == code) return word.text;
        return fallback;
    }
};

inline constexpr u32 none = 0xFFFFFFFF;

// clang-format off

// ---- Truth values and levels --------------------------------------------------------------------------------------
inline constexpr Words yesNo{
    {{"No", 0}, {"Yes", 1}}, {"Premature end of file.  Expected yes or no", "Expected yes or no, found \"%s\""}};
inline constexpr Words lineKinds{
    {{"TTL", 0}, {"RS422", 1}},
    {"Premature end of file.  Expected TTL or RS422", "Expected TTL or RS422, found \"%s\""}};
inline constexpr Words polarities{
    {{"Low", 0}, {"High", 1}}, {"Premature end of file.  Expected High or Low", "Expected High or Low, found \"%s\""}};
inline constexpr Words levels{
    {{"High", lineHigh}, {"Low", lineLow}, {"TriState", lineUndriven}}, openParenthesis, "TriState"};

// ---- The image ----------------------------------------------------------------------------------------------------
inline constexpr Words lutTypes{
    {{"Normal", 0}, {"Inverse", 1}, {"Log", 2}, {"InverseLog", 3}, {"Binary", 4}, {"InverseBinary", 5},
     {"Normal", 6}}, // 6 is a table that the application has loaded, which files can't contain
    {"Premature end of file.  Expect a lut type", "Expected a LUT type.  Found \"%s\"",
     "\"%s\" is not a valid LUT type", "The LUT type is missing"}};
inline constexpr Words scanTypes{
    {{"Area", 0}, {"LineScan", 1}},
    {"Premature end of file.  Expected \"Area\" or \"LineScan\"", "Scan type must be Area or LineScan, not %s"}};
inline constexpr Words bayerPatterns{
    {{"GB", 0}, {"GR", 1}, {"BG", 2}, {"RG", 3}, {"None", none}},
    {"Premature end of file.  Expected a bayer pattern", "Expected a bayer pattern, found \"%s\"",
     "\"%s\" is not a valid bayer pattern"}, "None"};
inline constexpr Words testImageTypes{
    {{"None", 0}, {"HorizontalDowncountFromWidth", 1}, {"HorizontalXORDowncountFromWidth", 2},
     {"VerticalDowncountFromHeight", 3}, {"VerticalXORDowncountFromHeight", 4}, {"IndexedHorizontalBar", 5},
     {"2DRamp", 6}},
    {"Premature end of file.  Expected a test image type", "Expected a test image type, found \"%s\"",
     "\"%s\" is not a valid test image type"}, "None"};
inline constexpr Words frameOrField{{{"Field", 0}, {"Frame", 1}}, openParenthesis, "Field"};
inline constexpr Words evenOrOdd{{{"Even", 0}, {"Odd", 1}}, openParenthesis, "Odd"};
inline constexpr Words fieldOrders{{{"Even", 0}, {"Odd", 1}, {"Next", 2}}, openParenthesis, "Next"};

// ---- Clocks and synchronization -----------------------------------------------------------------------------------
inline constexpr Words pixelClockSources{
    {{"ONBOARD", 0}, {"EXTERNAL", 1}, {"INTERNAL_1X", 2}, {"INTERNAL_2X", 3}},
    {"Premature end of file.  Expect a pixel clock source", "Expected a pixel clock source.  Found \"%s\"",
     "\"%s\" is not a valid pixel clock source", "The pixel clock source is missing"}, "INTERNAL_1X"};

// SlaveAcqMode and CSyncSource both set IMG_ATTR_LOCK_SELECT. "SlaveAcqMode (CSYNC)" means that the board synchronizes
// with the signal that CSyncSource names, so it doesn't set the attribute.
inline constexpr u32 lockToCsyncSource = 0;
inline constexpr Words slaveAcqModes{
    {{"STANDARD", 0xFFFFFFFF}, {"EXTERNAL", 0xFFFFFFFD}, {"EXT_HV_SYNCH", 0xFFFFFFFC},
     {"EXT_HV_SYNCH_HLCK_ONLY", 0xFFFFFFFB}, {"CSYNC", lockToCsyncSource}},
    {"Premature end of file.  Expect a slave acquisition mode", "Expected a slave acquisition mode.  Found \"%s\"",
     "\"%s\" is not a valid slave acquisition mode", "The slave acquisition mode is missing"}, "CSYNC"};
inline constexpr Words csyncSources{
    {{"CHANNEL0", 0}, {"CHANNEL1", 1}, {"CHANNEL2", 2}, {"CHANNEL3", 3}, {"EXTERNAL", 0xFFFFFFFE}},
    {"Premature end of file.  Expect a CSYNC source", "Expected a CSYNC source.  Found \"%s\"",
     "\"%s\" is not a valid CSYNC source", "The CSYNC source is missing"}};

// ---- Taps ---------------------------------------------------------------------------------------------------------
inline constexpr Words tapPositions{
    {{"Normal", tapNormal}, {"Adjacent", tapAdjacent},
     {"HalfTop", tapHalfTop}, {"HalfBottom", tapHalfBottom}, {"HalfLeft", tapHalfLeft}, {"HalfRight", tapHalfRight},
     {"QuadTopLeft", tapQuadTopLeft}, {"QuadTopRight", tapQuadTopRight},
     {"QuadBottomLeft", tapQuadBottomLeft}, {"QuadBottomRight", tapQuadBottomRight},
     {"QuadHorizontal1", tapQuadHorizontal1}, {"QuadHorizontal2", 12}, {"QuadHorizontal3", 13}, {"QuadHorizontal4", 14},
     {"QuadVertical1", tapQuadVertical1}, {"QuadVertical2", 16}, {"QuadVertical3", 17}, {"QuadVertical4", 18},
     {"OctHorizontal1", tapOctHorizontal1}, {"OctHorizontal2", 20}, {"OctHorizontal3", 21}, {"OctHorizontal4", 22},
     {"OctHorizontal5", 23}, {"OctHorizontal6", 24}, {"OctHorizontal7", 25}, {"OctHorizontal8", tapOctHorizontal8},
     {"QuadSplitAdjacent", tapQuadSplitAdjacent}},
    {"Premature end of file.  Expected a tap position", "Expected a tap position, found \"%s\"",
     "\"%s\" is not a valid tap position"}};

// The direction of a tap is the sum of a number from `leftOrRight` and one from `topOrBottom`.
inline constexpr u32 startsRight = 2, startsAtTop = 1;
inline constexpr Words leftOrRight{
    {{"Left", 0}, {"Right", startsRight}},
    {"Premature end of file.  Expected Left or Right", "Expected Left or Right, found \"%s\""}};
inline constexpr Words topOrBottom{
    {{"Bottom", 0}, {"Top", startsAtTop}},
    {"Premature end of file.  Expected Top or Bottom", "Expected Top or Bottom, found \"%s\""}};

inline constexpr Words xZonePixelExtractors{
    {{"Left", 0}, {"LineEnds", 1}, {"Right", 4}},
    {"Premature end of file.  Expected a X zone pixel extractor", "Expected a X zone pixel extractor, found \"%s\"",
     "\"%s\" is not a valid X zone pixel extractor"}, "Left"};
inline constexpr Words yZonePixelExtractors{
    {{"Top", 0}, {"ColumnEnds", 1}},
    {"Premature end of file.  Expected a Y zone pixel extractor", "Expected a Y zone pixel extractor, found \"%s\"",
     "\"%s\" is not a valid Y zone pixel extractor"}, "Top"};
inline constexpr Words bitMappings{
    {{"Standard", 0}, {"TenTapAlt1", 1}, {"PoCLLite", 2}},
    {"Premature end of file.  Expected a bit mapping", "Expected a bit mapping.  Found \"%s\"",
     "\"%s\" is not a valid bit mapping", "The bit mapping is missing"}, "Standard"};
inline constexpr Words tenTapBitMappings{
    {{"Normal", 0}, {"Alt1", 1}},
    {"Premature end of file.  Expected a ten tap bit mapping", "Expected a ten tap bit mapping.  Found \"%s\"",
     "\"%s\" is not a valid ten tap bit mapping", "The ten tap bit mapping is missing"}};

// ---- Triggers and control lines -----------------------------------------------------------------------------------
inline constexpr Words signalTypes{
    {{"None", none}, {"External", GRABIX_SIGNAL_EXTERNAL}, {"Synlink", GRABIX_SIGNAL_SYNLINK},
     {"IsoIn", GRABIX_SIGNAL_ISO_INPUT}, {"IsoOut", GRABIX_SIGNAL_ISO_OUTPUT}, {"Software", GRABIX_SIGNAL_SOFTWARE}},
    {"Premature end of file.  Expected a trigger type None, External, Synlink, IsoIn, IsoOut, or Software",
     "Expected a trigger type, found \"%s\""}};
inline constexpr Words triggerLineKinds{
    {{"None", none}, {"External", externalLine}, {"Synlink", synlinkLine}, {"IsoIn", isoInputLine},
     {"IsoOut", isoOutputLine}, {"Software", softwareLine}},
    {signalTypes.expectation.atEnd, signalTypes.expectation.found,
     "Acquisition trigger data formatted improperly.  Found \"%s\".  Expected a trigger type and number or internal "
     "trigger type and internal signal name"}};
inline constexpr Words triggerActions{
    {{"StartOfAcquisition", GRABIX_TRIGGER_START}, {"BufferList", GRABIX_TRIGGER_BUFFER_LIST},
     {"Buffer", GRABIX_TRIGGER_BUFFER}, {"EndOfAcquisition", GRABIX_TRIGGER_END}},
    {"Premature end of file.  Expected a trigger action Buffer, BufferList, or StartOfAcquisition",
     "Expected a trigger action, found \"%s\""}};
inline constexpr Words delayUnits{
    {{"ScaledEncoder", delayInEncoderSteps}, {"Milliseconds", delayInMilliseconds}},
    {"Premature end of file.  Expected a trigger delay unit (Milliseconds or EncoderCounts).",
     "Expected a trigger delay unit, found \"%s\""}, "Milliseconds"};

// isKeyword() doesn't count these letters as keywords.
inline constexpr Words parityLetters{
    {{"N", 0}, {"O", 1}, {"E", 3}},
    {openParenthesis.atEnd, openParenthesis.found, "Parity must be 'N', 'E', or 'O', not %s"}, "N"};

// ---- The smart camera ---------------------------------------------------------------------------------------------
inline constexpr Words scanModes{
    {{"Off", 0}, {"HalfPartial", 1}, {"QuarterPartial", 2}},
    {"Premature end of file.  Expect a sensor scan mode", "Expected a sensor scan mode.  Found \"%s\"",
     "\"%s\" is not a valid sensor scan mode", "The sensor scan mode is missing"}};
inline constexpr Words binningModes{
    {{"Off", 0}, {"1x2", 1}},
    {"Premature end of file.  Expect a sensor binning mode", "Expected a sensor binning mode.  Found \"%s\"",
     "\"%s\" is not a valid sensor binning mode", "The sensor binning mode is missing"}};
inline constexpr Words lightingModes{
    {{"Off", 0}, {"Continuous", 1}, {"Strobed", 2}},
    {"Premature end of file.  Expect a lighting mode", "Expected a lighting mode.  Found \"%s\"",
     "\"%s\" is not a valid lighting mode", "The lighting mode is missing"}};
inline constexpr Words externalLightingModes{
    {{"Off", 0}, {"Rising", 1}, {"Falling", 2}},
    {"Premature end of file.  Expect a trigger mode", "Expected a trigger mode.  Found \"%s\"",
     "\"%s\" is not a valid trigger mode", "The external trigger mode is missing"}};

// ---- The file -----------------------------------------------------------------------------------------------------
inline constexpr Words cameraTypes{
    {{"Digital", 0}, {"Analog", 1}},
    {"Premature end of file.  Expected \"analog\" or \"digital\"", "Camera type must be analog or digital, not %s"}};
inline constexpr Words operators{{{"+", 0}, {"-", 1}, {"*", 2}, {"/", 3}}}; // the numbers of PGOperator

// clang-format on

// A number that a camera file contains as `written`, and the attribute as `code`.
struct CodedNumber {
    u32 written, code;
};
std::optional<u32> findCode(std::span<const CodedNumber> numbers, u32 written);
std::optional<u32> findWritten(std::span<const CodedNumber> numbers, u32 code); // the first one with this code

inline constexpr CodedNumber patternClocks[] = {{0x18, 1}, {0x78, 2}, {0x48, 3}};

// Ignores case. Error messages distinguish a keyword in the wrong place from an unknown word.
bool isKeyword(std::string_view word);

} // namespace camerafile
