// Requests about what goes in and out beside the image: trigger lines, pulses, patterns, encoder and serial ports.
#include "simulator/request_table.h"

namespace simulator {

namespace {

// Returns the handle of a drive.
u32 configureTrigger(Board& board, u32, u32 destinationKind, u32 destination, u8 connect, u32 sourceKind, u32 source,
                     u8 invert, u8, u32 driveHandle, Status& status)
{
    if (destinationKind == acquisitionEngine) return 0; // the trigger records of the commit say the same
    if (!connect) {
        board.lines.endDrive(destinationKind, destination);
        return 0;
    }
    board.lines.drive({destinationKind, destination, sourceKind, source, invert != 0}, status);
    return driveHandle ? driveHandle : ++board.lastDrive;
}

} // namespace

void addSignalRequests(RequestTable& table)
{
    const auto accept = [](Board&, auto...) {};

    table.board(kernelReserveExtTriggerLine,
                [](Board& board, u32 line, u32, Status& status) { board.lines.reserve(externalLine, line, status); });
    table.board(kernelReleaseExtTriggerLine,
                [](Board& board, u32 line, Status& status) { board.lines.release(externalLine, line, status); });
    table.board(kernelReserveSynlinkLine,
                [](Board& board, u32 line, u32, Status& status) { board.lines.reserve(synlinkLine, line, status); });
    table.board(kernelReleaseSynlinkLine,
                [](Board& board, u32 line, Status& status) { board.lines.release(synlinkLine, line, status); });
    table.board(kernelReserveTriggerLine,
                [](Board& board, u32 kind, u32 line, u32, Status& status) { board.lines.reserve(kind, line, status); });
    table.board(kernelReleaseTriggerLine,
                [](Board& board, u32 kind, u32 line, Status& status) { board.lines.release(kind, line, status); });
    table.board(kernelGetTriggerState, [](Board& board, u32 kind) { return board.lines.levels(kind); });
    table.board(kernelSetExtTrigDifferential, accept);
    table.board(kernelSetExtTrigDifferentialLobet, accept);
    table.board(kernelSetTriggerLineFilter, accept);
    table.board(kernelConfigureTrigger, configureTrigger);
    table.board(kernelTriggerDrive, [](Board& board, u32, u32 kind, u32 line) { board.lines.endDrive(kind, line); });
    table.channel(kernelSendSoftwareTrigger, &Channel::sendSoftwareTrigger);
    table.board(kernelCreatePulse, accept);
    table.board(kernelSetPulseTiming, accept);

    table.board(kernelOzuCounterResource, accept);
    table.board(kernelOzuResourceSet, accept);
    table.board(kernelOzuIntTrigResource, accept);
    table.board(kernelOzuExtTrigResource, accept);
    table.board(kernelOzuSynlinkLineResource, accept);
    table.board(kernelOzuPinResource, accept);
    table.board(kernelEventResource, accept);
    table.board(kernelExtTrigPinResource, accept);

    table.board(kernelLoadPGWaveform, accept);
    table.board(kernelSetPGIdleStateMask, accept);
    table.board(kernelEnablePatternGenerator, accept);
    table.board(kernelSetPGLineMask, accept);
    table.board(kernelLoadPGWaveformThirdGen, accept);
    table.board(kernelEnablePatternGeneratorThirdGen, accept);
    table.board(kernelArmPGWaveformThirdGen, accept);
    table.board(kernelSetPGIdleStateMaskThirdGen, accept);
    table.board(kernelGetPGMissedLineTriggerCount,
                [](Board& board, u32) { return board.description.missedLineTriggers; });

    table.port(kernelSerialOpen, [](SerialPort& port, const SerialSettings*) { return port.open(); });
    table.port(kernelSerialClose, &SerialPort::detach);
    table.port(kernelSerialAttachBuffers,
               [](SerialPort& port, u32 instance, const SerialSettings*, u64 readable, u64 written, u64 writable) {
                   port.attach(instance, readable, written, writable);
               });
    table.port(kernelSerialDetachBuffers, &SerialPort::detach);
    table.port(kernelSerialRead, &SerialPort::read);
    table.port(kernelSerialWrite, &SerialPort::write);
    table.port(kernelSerialFlush, &SerialPort::flush);
    table.port(kernelSerialBytesReceived, &SerialPort::waiting);

    table.board(kernelEncoderCounter, [](Board& board, EncoderBlock* block) { board.runEncoder(*block); });
}

} // namespace simulator
