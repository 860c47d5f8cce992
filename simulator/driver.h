// The boards of the simulated driver, and the handles that the library uses for them.
#pragma once

#include <atomic>
#include <memory>
#include <mutex>
#include <vector>

#include "simulator/board.h"

namespace simulator {

using FailedDevices = std::vector<std::array<u32, 2>>;

class Driver {
public:
    static Driver& get(); // never destroyed, because cameras may run until the process ends

    void setBoards(const std::vector<BoardDescription>& boards, const FailedDevices& failedDevices);
    std::shared_ptr<Board> boardAt(u32 index) const; // throws std::out_of_range
    std::vector<u32> serialNumbers() const;
    FailedDevices failedDevices() const;

    // Returns the board's handle, which all of its users share. `isFirst` becomes true if nobody has opened the board
    // before. With `onlyLook`, the board isn't opened. The function then returns a query handle, which is the usual
    // handle plus 1. Requests accept it at any time, and it needn't be closed.
    u32 open(u32 serialNumber, bool onlyLook, bool& isFirst, Status& status);
    void close(u32 device, Status& status);
    std::shared_ptr<Board> find(u32 device, Status& status);

    std::atomic<bool> interfacesDeployed = false; // stored for the library, and not used by the driver

private:
    Driver() { setBoards(defaultBoards(), {}); }

    struct Slot {
        u32 serialNumber;
        std::shared_ptr<Board> board;
        u32 users = 0;
        bool wasOpened = false;
    };
    static constexpr u32 firstHandle = 0x100;
    static bool isQueryHandle(u32 device) { return device % 2; }
    Slot* findSlot(u32 device, Status& status);

    mutable std::mutex lock_;  // must be locked before the lock of a board, and never after it
    std::vector<Slot> slots_;  // all boards that have ever been present; their positions determine the handles
    std::vector<u32> present_; // the boards that are present now, as positions in slots_
    FailedDevices failedDevices_;
};

} // namespace simulator
