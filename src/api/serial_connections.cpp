// Exported functions for tools that use the serial port of a board without opening the board.
#include "device/board/serial_connection.h"

#include "api/device_frame.h"
#include "grabix/tools.h"

namespace {

template <class Work>
i32 withConnection(u32 id, Work work)
{
    return guarded([&]() -> i32 {
        const std::shared_ptr<SerialConnection> connection = SerialConnection::find(id);
        if (!connection) return GRABIX_ERROR_SERIAL_PORT;
        Status status;
        work(*connection, status);
        return convertStatus(status.code());
    });
}

} // namespace

EXPORT int32_t grabixuSerialConnectionOpen(uint32_t serialNumber, uint32_t port, uint32_t baud, uint32_t stopBits,
                                           uint32_t dataBits, uint32_t parity, uint8_t dtr, uint8_t rts,
                                           uint32_t* connectionId)
{
    if (!connectionId) return GRABIX_ERROR_NULL_POINTER;
    *connectionId = 0;
    return convertStatus(withDevice(serialNumber, GRABIX_ERROR_SERIAL_PORT, [&](u32 device, Status& status) {
        BoardInfo info;
        kernelGetDeviceInfo(device, &info, status);
        if (port >= info.units) status.fail(GRABIX_ERROR_NO_SUCH_PORT);
        if (status.failed()) return;
        const std::shared_ptr<SerialConnection> connection = SerialConnection::create(device, port);
        connection->open({baud, stopBits, dataBits, parity, 0, dtr, rts}, status);
        if (status.ok())
            *connectionId = connection->getId();
        else
            connection->unregister();
    }));
}

EXPORT int32_t grabixuSerialConnectionClose(uint32_t connectionId)
{
    return withConnection(connectionId, [](SerialConnection& connection, Status& status) {
        connection.close(status);
        connection.unregister();
    });
}

EXPORT int32_t grabixuSerialConnectionFlush(uint32_t connectionId)
{
    return withConnection(connectionId, [](SerialConnection& connection, Status& status) { connection.flush(status); });
}

EXPORT int32_t grabixuSerialConnectionGetNumBytesReceived(uint32_t connectionId, uint32_t* count)
{
    if (!count) return GRABIX_ERROR_NULL_POINTER;
    return withConnection(connectionId, [&](SerialConnection& connection, Status& status) {
        *count = connection.getNumBytesReceived(status);
    });
}

EXPORT int32_t grabixuSerialConnectionWrite(uint32_t connectionId, const uint8_t* bytes, uint32_t* count,
                                            uint32_t milliseconds)
{
    if (!bytes || !count) return GRABIX_ERROR_NULL_POINTER;
    return withConnection(connectionId, [&](SerialConnection& connection, Status& status) {
        connection.write(bytes, *count, milliseconds, status);
    });
}

EXPORT int32_t grabixuSerialConnectionRead(uint32_t connectionId, uint8_t* bytes, uint32_t* count,
                                           uint32_t milliseconds)
{
    if (!bytes || !count) return GRABIX_ERROR_NULL_POINTER;
    return withConnection(connectionId, [&](SerialConnection& connection, Status& status) {
        connection.read(bytes, *count, milliseconds, std::nullopt, status);
    });
}
