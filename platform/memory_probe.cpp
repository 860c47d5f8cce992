#include "platform/memory_probe.h"

#include <sys/mman.h>
#include <sys/random.h>
#include <sys/syscall.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>

bool isWritable(u64 address, u64 size)
{
    const u64 end = address + std::max<u64>(size, 1);
    if (address == 0 || end < address) return false;
    static const u64 pageSize = sysconf(_SC_PAGESIZE);
    const u64 begin = address / pageSize * pageSize;
    if (madvise(reinterpret_cast<void*>(begin), end - begin, MADV_POPULATE_WRITE) == 0) return true;
    // If the call fails even for an empty range, the system doesn't support MADV_POPULATE_WRITE. Then assume that the
    // memory is writable.
    return madvise(nullptr, 0, MADV_POPULATE_WRITE) != 0;
}

// The kernel writes a random byte to the address, or reports an error if it can't. getrandom() of the C library isn't
// used, because it may write the byte itself, which could crash.
bool canOverwriteByte(u64 address)
{
    return syscall(SYS_getrandom, address, 1, GRND_NONBLOCK) >= 0 || errno != EFAULT;
}
