#include "simulator/board.h"

namespace simulator {

Board::Board(const BoardDescription& description)
{
    describe(description);
}

Board::~Board()
{
    const std::lock_guard guard(lock);
    close();
    for (SerialPort& port : ports) port.closeAll();
}

void Board::describe(const BoardDescription& to)
{
    description = to;
    registers = {};
    registers.beginWrite();
    Status status;
    for (const BoardDescription::Register& r : to.registers)
        registers.write(r.window, r.offset, &r.value, sizeof r.value, status);
    registers.endWrite();
    for (std::size_t i = 0; i < channels.size(); ++i) {
        channels[i].camera = to.cameras[i];
        channels[i].typeCode = to.info.typeCode;
        channels[i].countsInMemory = isThirdGeneration();
        channels[i].sensorType = to.info.sensorType;
    }
    changed.notify_all();
}

bool Board::isThirdGeneration() const
{
    constexpr u32 first = 0x6020, secondGenException = 0x6021;
    return description.info.typeCode >= first && description.info.typeCode != secondGenException;
}

void Board::close()
{
    event = 0;
    for (Channel& channel : channels) channel.close();
    for (SerialPort& port : ports)
        if (!port.isOpen()) port.closeAll(); // tools can use the port without opening the board
    lines.forgetUsers();
    wiring.forget();
    pulses.close();
}

InterruptStatusSnapshot Board::readNews(bool clear)
{
    InterruptStatusSnapshot news;
    lines.report(news, clear);
    for (std::size_t i = 0; i < channels.size(); ++i) channels[i].report(news.units[i], clear);
    return news;
}

// Only the position of the encoder is simulated. The other commands change settings that have no effect here.
void Board::runEncoder(EncoderBlock& block)
{
    if (block.command == EncoderCommand::resetPosition) encoderPosition = 0;
    if (block.command == EncoderCommand::readPosition) block.position = encoderPosition;
}

} // namespace simulator
