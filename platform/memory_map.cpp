#include "platform/memory_map.h"

#include <algorithm>
#include <cinttypes>
#include <cstdio>
#include <memory>

MemoryMap::MemoryMap()
{
    const std::unique_ptr<std::FILE, int (*)(std::FILE*)> maps(std::fopen("/proc/self/maps", "re"), std::fclose);
    char line[512], rights[8];
    bool lineBegins = true;
    while (maps && std::fgets(line, sizeof line, maps.get())) {
        Range range;
        const bool whole = std::find(line, line + sizeof line, '\n') != line + sizeof line;
        if (lineBegins && std::sscanf(line, "%" SCNx64 "-%" SCNx64 " %7s", &range.begin, &range.end, rights) == 3 &&
            rights[1] == 'w') {
            if (!writable_.empty() && writable_.back().end == range.begin)
                writable_.back().end = range.end;
            else
                writable_.push_back(range);
        }
        lineBegins = whole;
    }
}

bool MemoryMap::isWritable(u64 address, u64 size) const
{
    if (address == 0 || address + size < address) return false;
    const auto after = std::upper_bound(writable_.begin(), writable_.end(), address,
                                        [](u64 value, const Range& range) { return value < range.begin; });
    return after != writable_.begin() && address + size <= (after - 1)->end && address < (after - 1)->end;
}
