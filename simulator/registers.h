// The registers of a board: bytes in numbered windows. They store what is written, and have no other effect.
#pragma once

#include <array>
#include <map>

#include "platform/types.h"
#include "runtime/status.h"

namespace simulator {

class Registers {
public:
    void read(u32 window, u32 offset, void* to, u64 size, Status& status) const;
    void write(u32 window, u32 offset, const void* from, u64 size, Status& status);

    // The calibration memory can only be written between these two calls.
    void beginWrite() { ++writers_; }
    void endWrite() { writers_ -= writers_ > 0; }

private:
    static constexpr u32 pageSize = 4096;
    using Page = std::array<u8, pageSize>;

    std::map<u64, Page> pages_; // by the page number in the address (window << 32) + offset
    u32 writers_ = 0;
};

} // namespace simulator
