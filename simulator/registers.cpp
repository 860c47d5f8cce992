#include "simulator/registers.h"

#include <algorithm>
#include <cstring>

#include "protocol/records.h"

namespace simulator {

namespace {

// Divides a range of registers into pages, and calls work(page number, offset in the page, number of bytes in earlier
// pages, number of bytes in this page) for each of them.
template <class Work>
void forEachPage(u32 window, u32 offset, u64 size, u32 pageSize, Work work)
{
    const u64 begin = (u64(window) << 32) + offset;
    for (u64 done = 0; done < size;) {
        const u64 at = (begin + done) % pageSize, count = std::min(size - done, pageSize - at);
        work((begin + done) / pageSize, at, done, count);
        done += count;
    }
}

bool fits(u32 offset, u64 size, Status& status)
{
    if (offset + size > u64(1) << 32) status.fail(GRABIX_ERROR_CHIP_ADDRESS_RANGE);
    return status.ok();
}

} // namespace

void Registers::read(u32 window, u32 offset, void* to, u64 size, Status& status) const
{
    if (!fits(offset, size, status)) return;
    forEachPage(window, offset, size, pageSize, [&](u64 number, u64 at, u64 done, u64 count) {
        const auto page = pages_.find(number);
        if (page == pages_.end())
            std::memset(static_cast<u8*>(to) + done, 0, count);
        else
            std::memcpy(static_cast<u8*>(to) + done, &page->second[at], count);
    });
}

void Registers::write(u32 window, u32 offset, const void* from, u64 size, Status& status)
{
    if (window == calibrationWindow && writers_ == 0) return status.fail(GRABIX_ERROR_ILLEGAL_OPERATION);
    if (!fits(offset, size, status)) return;
    forEachPage(window, offset, size, pageSize, [&](u64 number, u64 at, u64 done, u64 count) {
        std::memcpy(&pages_[number][at], static_cast<const u8*>(from) + done, count);
    });
}

} // namespace simulator
