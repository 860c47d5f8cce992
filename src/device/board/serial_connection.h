// The serial port through which a camera is controlled, one for each port of a board. Several users share a port: each
// transfer holds the connection's own lock.
#pragma once

#include <atomic>
#include <memory>
#include <optional>
#include <string>

#include "device/board/access_manager.h"
#include "platform/event.h"
#include "protocol/records.h"
#include "runtime/status.h"

class SerialConnection {
public:
    // Registered under an id until it is unregistered. Not open yet.
    static std::shared_ptr<SerialConnection> create(u32 device, u32 port);
    static std::shared_ptr<SerialConnection> find(u32 id);
    ~SerialConnection(); // closes the port

    u32 getId() const { return id_; }
    AccessManager& access() { return access_; }

    // Transfers that are under way end with their time-out, and so do later ones. The id becomes unknown.
    void unregister();

    // Ends transfers that are under way, with their time-out, and takes access() itself.
    void close(Status& status);

    u32 getNumBytesReceived(Status& status); // also during another thread's transfer

    // The caller of all below holds access().
    void open(const SerialSettings& settings, Status& status); // nothing when it is open
    void flush(Status& status);

    // The count returns the bytes transferred. `termination` may hold escapes such as \r; a read that has one ends
    // behind its first occurrence.
    void write(const u8* bytes, u32& count, u32 milliseconds, Status& status);
    void read(u8* bytes, u32& count, u32 milliseconds, const std::optional<std::string>& termination, Status& status);

private:
    class Attachment;
    class TimeLimit;
    SerialConnection(u32 device, u32 port, u32 id) : device_(device), port_(port), id_(id) {}
    void closePort(Status& status);

    const u32 device_, port_, id_;
    AccessManager access_;
    std::atomic<u32> closers_{0}; // while there are any, transfers end

    bool open_ = false;
    SerialSettings settings_;
    u32 instance_ = 0;
    Event readable_{Event::Kind::level}, written_{Event::Kind::level}, writable_{Event::Kind::level};
};
