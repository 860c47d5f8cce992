#include "platform/memory_map.h"

#include <algorithm>
#include <charconv>
#include <string>

#include "platform/file.h"

// A line begins like "7f2c1e000000-7f2c1e021000 rw-p".
MemoryMap::MemoryMap()
{
    const std::string map = readFile("/proc/self/maps").value_or("");
    const char* const end = map.data() + map.size();
    for (const char* line = map.data(); line < end; line = std::find(line, end, '\n') + 1) {
        Range range{};
        const char* const dash = std::from_chars(line, end, range.begin, 16).ptr;
        const char* const rights = std::from_chars(std::min(dash + 1, end), end, range.end, 16).ptr;
        if (end - rights < 3 || rights[2] != 'w') continue;
        if (!writable_.empty() && writable_.back().end == range.begin)
            writable_.back().end = range.end;
        else
            writable_.push_back(range);
    }
}

bool MemoryMap::isWritable(u64 address, u64 size) const
{
    if (address == 0 || address + size < address) return false;
    const auto after = std::upper_bound(writable_.begin(), writable_.end(), address,
                                        [](u64 value, const Range& range) { return value < range.begin; });
    return after != writable_.begin() && address + size <= (after - 1)->end && address < (after - 1)->end;
}
