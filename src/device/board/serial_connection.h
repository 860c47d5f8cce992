// The serial port through which a camera is controlled, one for each port of a board. Any threads may share it: while a
// read waits for bytes, others can send. Reads wait for one another, so that each gets what belongs together.
#pragma once

#include <atomic>
#include <memory>
#include <mutex>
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

    // Transfers that are under way end with their time-out, and so do later ones. The id becomes unknown.
    void unregister();

    void open(const SerialSettings& settings, Status& status); // nothing when it is open
    void close(Status& status);                                // ends transfers that are under way, with their time-out

    u32 getNumBytesReceived(Status& status); // never waits for others
    void flush(Status& status);

    // The count returns the bytes transferred. `termination` may hold escapes such as \r; a read that has one ends
    // behind its first occurrence, and leaves the rest to the next.
    using Termination = std::optional<std::string>;
    void write(const u8* bytes, u32& count, u32 milliseconds, Status& status);
    void read(u8* bytes, u32& count, u32 milliseconds, const Termination& termination, Status& status);

    // Sends a command and reads its answer, of the size that `answer` has. What came before is dropped, and no other
    // transfer comes between, not even a read that waits already. The time limit is for the command and again for the
    // answer. False when the command wasn't sent.
    bool exchange(const std::string& command, std::string& answer, u32 milliseconds, const Termination& termination,
                  Status& status);

private:
    class Attachment;
    class TimeLimit;
    SerialConnection(u32 device, u32 port, u32 id) : device_(device), port_(port), id_(id) {}
    void closePort(Status& status);
    void receive(AccessManager& turn, u8* bytes, u32& count, u32 milliseconds, const Termination& termination,
                 Status& status);
    u32 fetch(u8* bytes, u32 count, Status& status);
    u32 countUnread();

    const u32 device_, port_, id_;

    // Whoever needs both takes them in this order.
    AccessManager reading_;       // held by a read from its beginning to its end
    AccessManager transferring_;  // held while bytes are sent or fetched
    std::atomic<u32> closers_{0}; // while there are any, transfers end

    std::mutex mutex_; // guards what follows, and is held for moments only
    bool open_ = false;
    u32 attachments_ = 0;
    std::string unread_; // fetched from the driver by a read that ended before it

    SerialSettings settings_;
    u32 instance_ = 0;
    Event readable_{Event::Kind::level}, written_{Event::Kind::level}, writable_{Event::Kind::level};
};
