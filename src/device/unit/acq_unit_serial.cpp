// The serial port through which a unit talks to its camera.
#include "device/board/serial_connection.h"
#include "device/unit/acq_unit.h"
#include "grabix/attributes.h"

namespace {

void checkPort(const GrabixAcqUnit& unit, const SerialConnection& port, Status& status)
{
    if (!unit.getAttributeBool32(IMG_ATTR_HAS_SERIAL_PORT, status)) status.fail(GRABIX_ERROR_NO_SERIAL_PORT);
    if (!SerialConnection::find(port.getId())) status.fail(GRABIX_ERROR_SERIAL_PORT); // closed by its id
}

} // namespace

// The port is taken after the board has been let go and given back before it returns: a thread that holds the board may
// wait for the port, never the other way round.
template <class Transfer>
void GrabixAcqUnit::useSerialPort(SerialOptions options, Status& status, Transfer transfer)
{
    checkPort(*this, *serial_, status);
    if (status.failed()) return;
    {
        std::optional<ParkedHold> parked;
        if (options.letBoardGo) parked.emplace(board_.access());
        const AccessHold port(serial_->access());
        transfer(*serial_);
    }
    status.replace(convertStatus(status.code()));
    if (state_ == ExecutionState::Closed) status.replace(GRABIX_ERROR_INVALID_INTERFACE);
}

void GrabixAcqUnit::serialWrite(const u8* bytes, u32& count, u32 milliseconds, SerialOptions options, Status& status)
{
    useSerialPort(options, status, [&](SerialConnection& port) { port.write(bytes, count, milliseconds, status); });
}

void GrabixAcqUnit::serialRead(u8* bytes, u32& count, u32 milliseconds, SerialOptions options, Status& status)
{
    std::optional<std::string> termination;
    if (options.untilTermination) termination = getAttributeString(IMG_ATTR_SERIAL_TERM_STRING, status);
    useSerialPort(options, status,
                  [&](SerialConnection& port) { port.read(bytes, count, milliseconds, termination, status); });
}

void GrabixAcqUnit::serialFlush(SerialOptions options, Status& status)
{
    useSerialPort(options, status, [&](SerialConnection& port) { port.flush(status); });
}

u32 GrabixAcqUnit::getSerialBytesReceived(Status& status)
{
    checkPort(*this, *serial_, status);
    return status.failed() ? 0 : serial_->getNumBytesReceived(status);
}
