#include "platform/thread_id.h"

#include <atomic>

u32 currentThreadId()
{
    static std::atomic<u32> last{0};
    thread_local const u32 id = ++last;
    return id;
}
