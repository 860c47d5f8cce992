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
    // A system that doesn't know the advice refuses it even for no memory at all.
    return madvise(nullptr, 0, MADV_POPULATE_WRITE) != 0;
}

// The system writes where it is told to, or says that it can't. The C library's own getrandom may write by itself.
bool takesByte(u64 address)
{
    return syscall(SYS_getrandom, address, 1, GRND_NONBLOCK) >= 0 || errno != EFAULT;
}
