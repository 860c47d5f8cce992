// What a second-generation board is told of its wiring: the parts of the timing chip `Ozu`, event slots and trigger
// lines. A record that takes a connection back names the same part, and no source.
#pragma once

#include <array>
#include <cstddef>

#include "platform/types.h"
#include "protocol/padding.h"

// ---- The timing chip ----------------------------------------------------------------------------------------------

inline constexpr u32 ozuCounters = 6, ozuPins = 40, ozuIntTrigs = 8, ozuExtTrigs = 8, ozuSynlinkLines = 7;

// The chip's external triggers from this one on are the board's external lines 0 to 3.
inline constexpr u32 ozuFirstBoardLine = 4;

inline constexpr u32 ozuClockPin = 23; // the pixel clock, or what the board's clock generator makes

enum OzuTimebase : u32 { ozu100kHz = 2, ozu50MHz = 3 };
enum OzuLogicLevel : u32 { ozuLow = 2, ozuHigh = 3 };

// What one part of the chip listens to.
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

// A counter rests for load A and is active for load B. The words with a number are the chip's own; a polarity of 1
// is active high.
struct OzuCounterRecord {
    u32 counter = 0;
    u32 sourcePolarity = 0;
    u32 gatePolarity = 0;
    u32 word3 = 0;
    u32 outputPolarity = 0;
    u32 word5 = 2;
    u32 word6 = 0;
    OzuCounterMode mode = ozuOnEachGateEdge;
    u32 loadA = 0; // one less than the ticks when word 10 is 0, one more when it is 1
    u32 loadB = 0; // one less than the ticks when word 10 is 0
    std::array<OzuSignal::Kind, ozuCounterInputs> inputKinds{};
    std::array<u32, ozuCounterInputs> inputValues{};
    u32 word10 = 0;
    u8 word11 = 1;
    u8 padding85[3] = {};
    u32 word12 = 1;
    u8 word13 = 0;
    u8 padding93[3] = {};
    u32 word14 = 2;
    u8 release = 0;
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
    OzuSignal source; // of a logic level: 1 for ozuLow, else 0
};
static_assert(sizeof(OzuIntTrigRecord) == 16);

// One of the chip's external triggers, or a Synlink line that the chip drives.
struct OzuLineRecord {
    u32 line = 0;
    OzuSignal source;
};
static_assert(sizeof(OzuLineRecord) == 12);

// In a memory block. Only the selected pin is changed.
struct OzuPinEntry {
    u8 selected = 0;
    u8 padding[3] = {};
    u32 mode = 0;
};
using OzuPinBlock = std::array<OzuPinEntry, ozuPins>;
static_assert(sizeof(OzuPinBlock) == 320 && namesAllItsBytes<OzuPinBlock>);

// ---- Event slots and trigger lines --------------------------------------------------------------------------------

// The signals inside a second-generation board. Those without a name go by their number.
enum InternalSignal : u32 {
    frameStartSignal = 1,
    frameValidSignal = 2,
    alwaysLowSignal = 6,
    internalSignals = 7,
};

// An event slot carries a signal, to a pin of the timing chip if it has one. Its first and its last user tell the
// driver of the source, and likewise of the pin: a half whose update flag is 0 stays as it is.
struct EventRecord {
    enum SourceKind : u32 { none = 0, internalSignal = 1, externalLine = 2, ozuExtTrig = 3, ozuPin = 4 };

    u32 slot = 0;
    u32 secondRange = 0;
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

// What drives an external line of the board, or one of the chip's external triggers 0 to 3.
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
