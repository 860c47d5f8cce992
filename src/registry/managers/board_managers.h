// The managers of board attributes. Most read the record that the kernel driver keeps of the board, which never changes
// while the board is open.
#pragma once

#include "attributes/managers.h"
#include "device/board/board.h"

template <class T>
using BoardManager = ManagerDefaults<T, GrabixBoard>;

// ---- From the board's record --------------------------------------------------------------------------------------

struct BoardInfoField : BoardManager<u32> {
    u32 BoardInfo::*field;

    explicit BoardInfoField(u32 BoardInfo::*field) : field(field) {}
    u32 getValue(GrabixBoard& board, bool, Status&) const { return board.info().*field; }
};

// The chassis or the slot: all bits set on a bus that has none.
struct PXIPosition : BoardManager<u32> {
    u32 BoardInfo::*field;

    explicit PXIPosition(u32 BoardInfo::*field) : field(field) {}
    u32 getValue(GrabixBoard& board, bool, Status&) const;
};

struct LVDSBoard : BoardManager<Bool32> {
    Bool32 getValue(GrabixBoard& board, bool, Status&) const;
};

enum class Epoch { year1904, year1970 };

// In seconds. 0 for a date before June 1992, which no calibration can have.
struct CalibrationDate : BoardManager<u32> {
    Epoch epoch;

    explicit CalibrationDate(Epoch epoch) : epoch(epoch) {}
    u32 getValue(GrabixBoard& board, bool, Status&) const;
};

struct NumAcqUnits : BoardManager<u32> {
    u32 withoutHardware;

    explicit NumAcqUnits(u32 withoutHardware) : withoutHardware(withoutHardware) {}
    u32 getValue(GrabixBoard& board, bool, Status&) const;
};

enum class SorvikCapability { lighting, extendedIO };

struct SorvikCapabilities : BoardManager<u32> {
    SorvikCapability capability;

    explicit SorvikCapabilities(SorvikCapability capability) : capability(capability) {}
    u32 getValue(GrabixBoard& board, bool, Status&) const;
};

// ---- Asked of the board -------------------------------------------------------------------------------------------

// The name that the board was opened by, without its extension.
struct InterfaceName : BoardManager<std::string> {
    std::string getValue(GrabixBoard& board, bool, Status&) const;
};

struct NumIOPins : BoardManager<u32> {
    LineKind kind;

    explicit NumIOPins(LineKind kind) : kind(kind) {}
    u32 getValue(GrabixBoard& board, bool, Status&) const { return board.getLineCount(kind); }
};

struct NumSynlinkLinesInUse : BoardManager<u32> {
    u32 getValue(GrabixBoard& board, bool, Status&) const { return board.countSynlinkLinesInUse(); }
};

struct GetTriggerState : BoardManager<u32> {
    LineKind kind;

    explicit GetTriggerState(LineKind kind) : kind(kind) {}
    u32 getValue(GrabixBoard& board, bool, Status& status) const { return board.readLineState(kind, status); }
};

enum class ThirdGenChip { busInterface, FPGA };

struct ThirdGenChipTemp : BoardManager<double> {
    ThirdGenChip chip;

    explicit ThirdGenChipTemp(ThirdGenChip chip) : chip(chip) {}
    double getValue(GrabixBoard& board, bool, Status& status) const;
};

enum class PCIAddress { bus, device, function };

struct PCILocation : BoardManager<u32> {
    PCIAddress part;
    u32 value = 0;

    explicit PCILocation(PCIAddress part) : part(part) {}
    void attach(GrabixBoard& board);
    u32 getValue(GrabixBoard&, bool, Status&) const { return value; }
};

// ---- Settings of the board ----------------------------------------------------------------------------------------
// Their defaults reach the hardware when the board opens. One that it rejects then is not reported.

// A trigger input that takes differential signals as well. A choice that the hardware rejects still reads back.
struct ExtTrigDifferential : BoardManager<Bool32> {
    u32 line;
    bool differential = false;

    explicit ExtTrigDifferential(u32 line) : line(line) {}
    void attach(GrabixBoard& board);
    Bool32 getValue(GrabixBoard&, bool, Status&) const { return differential; }
    void setValue(GrabixBoard& board, const Bool32& value, bool, Status& status);
};

// A trigger input that can only be single-ended.
struct ExtTrigSingleEnded : ExtTrigDifferential {
    using ExtTrigDifferential::ExtTrigDifferential;
    void setValue(GrabixBoard&, const Bool32& value, bool, Status& status);
};

struct TriggerLineFilter : BoardManager<Bool32> {
    LineKind kind;
    bool enabled = true;

    explicit TriggerLineFilter(LineKind kind) : kind(kind) {}
    void attach(GrabixBoard& board);
    Bool32 getValue(GrabixBoard&, bool, Status&) const { return enabled; }
    void setValue(GrabixBoard& board, const Bool32& value, bool, Status& status);
};

// In megahertz; 0 until a frequency has been set.
struct ClockGenerator : BoardManager<double> {
    double hertz = 0;

    double getValue(GrabixBoard&, bool, Status&) const { return hertz / 1e6; }
    void setValue(GrabixBoard& board, const double& value, bool, Status& status);
};

// The file that the acquisition FPGA was programmed from. An empty name programs nothing.
struct ThirdGenBitstream : BoardManager<std::string> {
    std::string name;

    std::string getValue(GrabixBoard&, bool, Status&) const { return name; }
    void setValue(GrabixBoard& board, const std::string& value, bool, Status& status);
};

// The smart camera has the attribute, but nothing behind it.
template <class T>
struct Unavailable : BoardManager<T> {
    T getValue(GrabixBoard&, bool, Status& status) const
    {
        status.fail(GRABIX_ERROR_CANNOT_PERFORM);
        return {};
    }
    void setValue(GrabixBoard&, const T&, bool, Status& status) { status.fail(GRABIX_ERROR_CANNOT_PERFORM); }
};
