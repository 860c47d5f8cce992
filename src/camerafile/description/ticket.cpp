#include "camerafile/description/ticket.h"

#include <atomic>

namespace camerafile {

// The counters of the actions begin one apart, and steps of a multiple of 8 never bring them together.
u32 drawTicketId(TicketKind kind)
{
    constexpr u32 first = 802305, step = 456;
    static std::atomic<u32> counters[] = {first, first + 1, first + 2, first + 3, first, first};
    return (counters[static_cast<u32>(kind)] += step) | 0x80000000;
}

} // namespace camerafile
