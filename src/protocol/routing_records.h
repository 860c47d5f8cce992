// Records that connect the signals of a second-generation board: the parts of the timing chip `Ozu`, the event slots
// and the trigger lines. To remove a connection, the library sends a record for the same part, but without a source.
#pragma once

#include <array>
#include <cstddef>

#include "platform/types.h"
#include "protocol/padding.h"

// ---- The timing chip ----------------------------------------------------------------------------------------------

// An internal trigger (IntTrig) is a line inside the chip. An external trigger (ExtTrig) is a line between the chip and
// the rest of the board.
inline constexpr u32 ozuCounters = 6, ozuPins = 40, ozuIntTrigs = 8, ozuExtTrigs = 8, ozuSynlinkLines = 7;

// The chip's external triggers 4 to 7 are connected to the board's external lines 0 to 3.
inline constexpr u32 ozuFirstBoardLine = 4;

inline constexpr u32 ozuClockPin = 23; // carries the pixel clock, or the clock of the board's clock generator

enum OzuTimebase : u32 { ozu100kHz = 2, ozu50MHz = 3 };
enum OzuLogicLevel : u32 { ozuLow = 2, ozuHigh = 3 };

// The signal that a part of the chip uses as its source.
struct OzuSignal {
    enum Kind : u32 {
        none = 0,
        pin = 1,
        synlinkLine = 2,
        intTrig = 3,
        extTrig = 5,
        counter = 6,
        timebase = 7,
        logicLevel = 8,
    };
    Kind kind = none;
    u32 value = 0;
};

enum OzuCounterInput : u32 { ozuOutputPin, ozuGate, ozuAuxTrigger, ozuSource, ozuArmTrigger, ozuCounterInputs };

enum OzuCounterMode : u32 { ozuOnEachGateEdge = 0, ozuOnce = 1, ozuTrain = 2 };

// The settings of a counter. Its output is first inactive for the ticks of loadA, and then active for the ticks of
// loadB. A polarity of 1 means active high. The words with a number are other settings of the chip.
struct OzuCounterRecord {
    u32 counter = 0;
    u32 sourcePolarity = 0;
    u32 gatePolarity = 0;
    u32 word3 = 0;
    u32 outputPolarity = 0;
    u32 word5 = 2;
    u32 word6 = 0;
    OzuCounterMode mode = ozuOnEachGateEdge;
    u32 loadA = 0; // one less than the ticks if word10 is 0, and one more if word10 is 1
    u32 loadB = 0; // one less than the ticks if word10 is 0
    std::array<OzuSignal::Kind, ozuCounterInputs> inputKinds{};
    std::array<u32, ozuCounterInputs> inputValues{};
    u32 word10 = 0;
    u8 word11 = 1;
    u8 padding85[3] = {};
    u32 word12 = 1;
    u8 word13 = 0;
    u8 padding93[3] = {};
    u32 word14 = 2;
    u8 release = 0; // 1 if the library no longer uses the counter
    u8 word15 = 1;
    u8 padding102[2] = {};
    u32 word16 = 0;

    OzuSignal input(OzuCounterInput which) const { return {inputKinds[which], inputValues[which]}; }
};
static_assert(sizeof(OzuCounterRecord) == 108 && offsetof(OzuCounterRecord, inputKinds) == 40);
static_assert(offsetof(OzuCounterRecord, word10) == 80 && offsetof(OzuCounterRecord, release) == 100);

enum OzuControlWord : u32 { ozuInverted = 3, ozuAsItIs = 12 };

struct OzuIntTrigRecord {
    u32 line = 0;
    OzuControlWord controlWord = ozuAsItIs;
    OzuSignal source; // here a logic level has the value 1 for low, and 0 for high
};
static_assert(sizeof(OzuIntTrigRecord) == 16);

// Selects the source of an external trigger of the chip, or of a Synlink line that the chip drives.
struct OzuLineRecord {
    u32 line = 0;
    OzuSignal source;
};
static_assert(sizeof(OzuLineRecord) == 12);

// The memory block for kernelOzuPinResource has an entry for each pin. Only the mode of a selected pin is changed.
struct OzuPinEntry {
    u8 selected = 0;
    u8 padding[3] = {};
    u32 mode = 0;
};
using OzuPinBlock = std::array<OzuPinEntry, ozuPins>;
static_assert(sizeof(OzuPinBlock) == 320 && hasNoHiddenPadding<OzuPinBlock>);

// ---- Event slots and trigger lines --------------------------------------------------------------------------------

// Signals inside a second-generation board. They have the numbers 0 to 6, but only these three have names here.
enum InternalSignal : u32 {
    frameStartSignal = 1,
    frameValidSignal = 2,
    alwaysLowSignal = 6,
    internalSignals = 7,
};

// Connects or disconnects an event slot, which passes the signal of its source on to other parts of the board. If it
// has a pin, the signal also reaches this pin of the timing chip. Several users can share a slot. So only the first and
// the last one change the source (`updatesSource`), and only the first and the last one with a pin change the pin
// (`updatesPin`).
struct EventRecord {
    enum SourceKind : u32 { none = 0, internalSignal = 1, externalLine = 2, ozuExtTrig = 3, ozuPin = 4 };

    u32 slot = 0;
    u32 secondRange = 0; // 1 for the slots that accept only a few sources
    u8 updatesSource = 0;
    u8 padding9[3] = {};
    SourceKind sourceKind = none;
    u32 sourceValue = 0;
    u8 updatesPin = 0;
    u8 padding21[3] = {};
    u32 hasPin = 0;
    u32 pin = 0;
};
static_assert(sizeof(EventRecord) == 32 && offsetof(EventRecord, updatesPin) == 20);

// Selects the signal that drives an external line of the board, or one of the chip's external triggers 0 to 3.
struct TriggerConnectionRecord {
    enum LineType : u32 { externalLine = 0, ozuExtTrig = 1 };
    enum SourceKind : u32 { none = 0, eventSlot = 1, counter = 2 };

    LineType lineType = externalLine;
    u32 line = 0;
    u32 polarity = 1;
    SourceKind sourceKind = none;
    u32 sourceValue = 0;
    u32 reserved20[3] = {};
    u32 reserved32 = 2;
};
static_assert(sizeof(TriggerConnectionRecord) == 36);
