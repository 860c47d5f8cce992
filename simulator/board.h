// A simulated board. Its lock is held during every request to it.
#pragma once

#include "simulator/channel.h"
#include "simulator/control.h"
#include "simulator/registers.h"
#include "simulator/serial_port.h"
#include "simulator/wiring.h"

namespace simulator {

struct Board : Interrupts {
    explicit Board(const BoardDescription& description);
    ~Board();

    void describe(const BoardDescription& to); // replaces the description, even while the board is open
    bool isThirdGeneration() const;
    void close(); // called when the last user has closed the board

    InterruptStatusSnapshot readNews(bool clear);
    void runEncoder(EncoderBlock& block);

    BoardDescription description;
    Registers registers;
    u64 encoderPosition = 0;
    TriggerLines lines{*this};
    PulseGenerators pulses{*this, lines};
    Wiring wiring{lines, pulses};
    std::array<Channel, 2> channels{Channel(0, *this, lines, wiring, encoderPosition),
                                    Channel(1, *this, lines, wiring, encoderPosition)};
    std::array<SerialPort, 2> ports{SerialPort(*this, channels[0].camera), SerialPort(*this, channels[1].camera)};
    u32 lastDriveHandle = 0;
};

} // namespace simulator
