#include "tests/graphical/host.h"

#include <pthread.h>
#include <stdatomic.h>
#include <stdlib.h>
#include <string.h>
#include <unistd.h>

enum { mostCleanups = 16, occurrences = 16 };

const int TslRTVersion = 1;

static pthread_mutex_t mutex = PTHREAD_MUTEX_INITIALIZER;
static struct Cleanup {
    TslCleanup procedure;
    uint64_t id;
    int32_t mode;
    pthread_t thread;
} cleanups[mostCleanups];
static unsigned cleanupCount;

static atomic_uint firings[occurrences], handles;
static atomic_int refusesHandles;

void TslRTSetCleanup(TslCleanup procedure, uint64_t id, int32_t mode)
{
    pthread_mutex_lock(&mutex);
    if (procedure && mode != TSL_CLEANUP_WITHDRAW) {
        if (cleanupCount == mostCleanups) abort();
        cleanups[cleanupCount++] = (struct Cleanup){procedure, id, mode, pthread_self()};
    } else {
        for (unsigned i = cleanupCount; i-- > 0;) {
            const struct Cleanup* each = &cleanups[i];
            if (mode == TSL_CLEANUP_WITHDRAW ? each->mode == TSL_CLEANUP_AT_END && each->id == id
                                             : each->mode == mode && pthread_equal(each->thread, pthread_self()))
                cleanups[i] = cleanups[--cleanupCount];
        }
    }
    pthread_mutex_unlock(&mutex);
}

unsigned hostCountCleanups(void)
{
    pthread_mutex_lock(&mutex);
    const unsigned count = cleanupCount;
    pthread_mutex_unlock(&mutex);
    return count;
}

void hostAbort(void)
{
    struct Cleanup due[mostCleanups];
    pthread_mutex_lock(&mutex);
    unsigned count = cleanupCount;
    memcpy(due, cleanups, sizeof due);
    pthread_mutex_unlock(&mutex);
    while (count-- > 0) due[count].procedure(due[count].id);
}

void TslRTOccur(uint64_t occurrence)
{
    ++firings[occurrence % occurrences];
}

unsigned hostAwaitFirings(uint64_t occurrence, unsigned wanted, unsigned milliseconds)
{
    while (firings[occurrence] < wanted && milliseconds-- > 0) usleep(1000);
    return firings[occurrence];
}

void** TslRTNewHandle(size_t size)
{
    if (refusesHandles) return NULL;
    void** handle = malloc(sizeof *handle);
    *handle = malloc(size < sizeof(TslString) ? sizeof(TslString) : size);
    ++handles;
    return handle;
}

void TslRTDisposeHandle(void** handle)
{
    free(*handle);
    free(handle);
    --handles;
}

unsigned hostCountHandles(void)
{
    return handles;
}

void hostRefuseHandles(int refuse)
{
    refusesHandles = refuse;
}

/* The tests pass the name itself as the context. */
int32_t TslRTGetTargetClassName(uint64_t context, TslString*** name)
{
    const char* text = (const char*)(uintptr_t)context;
    const uint32_t length = (uint32_t)strlen(text);
    void** handle = TslRTNewHandle(sizeof length + length);
    if (!handle) return 1;
    memcpy(*handle, &length, sizeof length);
    memcpy((char*)*handle + sizeof length, text, length);
    *name = (TslString**)handle;
    return 0;
}
