#include "api/graphical/run_time.h"

#include <dlfcn.h>
#include <pthread.h>

#include <atomic>
#include <cstdio>

#include "api/export_frame.h"
#include "platform/library.h"
#include "runtime/image_objects.h"

namespace {

constexpr u32 noSlot = 0xFFFFFFFF;
std::atomic<void*> storedModule{nullptr};
std::atomic<u32> threadSlot{noSlot};

void reportMissing(const void* module, const char* name)
{
    static std::atomic_flag isReported;
    if (isReported.test_and_set()) return;
    if (module)
        std::fprintf(stderr, "Fatal Error: TESSELV.LIB could not locate \"%s\".\n", name);
    else
        std::fputs("Fatal Error: TESSELV.LIB was not called from a Tessel process.\n", stderr);
}

template <class Signature>
Signature* resolveTslRuntimeFunction(const char* name, Status& status)
{
    if (status.failed()) return nullptr;
    void* const module = findTslRuntimeModule();
    void* const address = module ? dlsym(module, name) : nullptr;
    if (!address) {
        reportMissing(module, name);
        status.fail(GRABIX_ERROR_INSTALLATION_CORRUPT);
    }
    return reinterpret_cast<Signature*>(address);
}

#define RESOLVE(function, status) resolveTslRuntimeFunction<decltype(function)>(#function, status)

} // namespace

void* findTslRuntimeModule()
{
    if (const u32 slot = threadSlot; slot != noSlot)
        if (void* const module = pthread_getspecific(slot)) return module;
    if (void* const module = storedModule) return module;
    for (const char* marker : {"TslRTVersion", "TslRTNewHandle"})
        if (void* const module = findProgramExporting(marker)) return module;
    for (const char* name : {"libtslrt.so", "libtslffrt.so"})
        if (void* const module = findLoadedLibrary(name)) return module;
    return nullptr;
}

void* swapTslRuntimeContext(void* module)
{
    const u32 slot = threadSlot;
    if (slot == noSlot) return nullptr;
    void* const before = pthread_getspecific(slot);
    pthread_setspecific(slot, module);
    return before;
}

void runtimeRegisterCleanup(TslCleanup procedure, u64 id, i32 mode, Status& status)
{
    if (const auto setCleanup = RESOLVE(TslRTSetCleanup, status)) setCleanup(procedure, id, mode);
}

void runtimeCheckOccurrences(Status& status)
{
    RESOLVE(TslRTOccur, status);
}

void runtimeFireOccurrence(u64 occurrence)
{
    Status ignored;
    if (const auto occur = RESOLVE(TslRTOccur, ignored)) occur(occurrence);
}

void** runtimeNewDataHandle(std::size_t size, Status& status)
{
    const auto newHandle = RESOLVE(TslRTNewHandle, status);
    void** const handle = newHandle ? newHandle(size) : nullptr;
    if (!handle || !*handle) status.fail(GRABIX_ERROR_OUT_OF_MEMORY);
    return status.ok() ? handle : nullptr;
}

void runtimeDisposeDataHandle(void** handle, Status& status)
{
    if (!handle) return;
    if (const auto disposeHandle = RESOLVE(TslRTDisposeHandle, status)) disposeHandle(handle);
}

TslString** runtimeGetTargetClassName(u64 context, Status& status)
{
    TslString** name = nullptr;
    const auto getName = RESOLVE(TslRTGetTargetClassName, status);
    if (getName && getName(context, &name) != 0) status.fail(GRABIX_ERROR_CANNOT_PERFORM);
    return name;
}

EXPORT void SetTslRTModule(void* module)
{
    storedModule = module;
    catchExceptions([&] {
        forwardSetTslRTModule(module);
        return 0;
    });
}

EXPORT void SetTslRTTLSIndex(uint32_t index)
{
    threadSlot = index;
    catchExceptions([&] {
        forwardSetTslRTTLSIndex(index);
        return 0;
    });
}
