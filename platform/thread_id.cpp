#include "platform/thread_id.h"

#include <atomic>

#include "platform/threads.h"

u32 currentThreadId()
{
    static std::atomic<u32> last{0};
    STATIC_THREAD_LOCAL const u32 id = ++last;
    return id;
}
