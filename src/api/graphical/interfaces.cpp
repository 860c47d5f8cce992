// Exported functions for the interfaces and buffer lists of Tessel programs, and the cleanup after a program that has
// ended or was aborted.
#include "api/graphical/interfaces.h"

#include "api/export_frame.h"
#include "api/graphical/interface_registry.h"
#include "api/graphical/run_time.h"
#include "grabix/grabix.h"
#include "grabix/tools.h"
#include "runtime/steps.h"

namespace {

constexpr u32 withResources = 1; // also free the buffers

// Replaces the interface's buffer list, disposes of the old list, and returns the status of the disposal.
i32 replaceBufList(u32 id, u32 list, Status& status)
{
    return imgDisposeBufList(TslInterfaceRegistry::get().associateBufList(id, list, status), withResources);
}

} // namespace

i32 onProgramEnd(u64 id)
{
    const u32 interfaceId = interfaceOf(static_cast<u32>(id));
    guarded([&] {
        TslInterfaceRegistry& registry = TslInterfaceRegistry::get();
        // Closing the interface ends the waits of its requests. But their occurrences must not be fired any more,
        // because the program has ended.
        registry.dropOccurrences(interfaceId);
        if (registry.hasInterface(interfaceId)) imgClose_Tsl(interfaceId, withResources);
        // Other threads of the program may have added requests meanwhile.
        registry.dropOccurrences(interfaceId);
        return 0;
    });
    return 0;
}

ImageRef examineForTessel(GrabixAcqUnit& unit, u32 number, u32 overwriteMode, GrabixAcqUnit::CopiedBuffer& found,
                          Status& status)
{
    TslInterfaceRegistry& registry = TslInterfaceRegistry::get();
    const u32 id = unit.getInterfaceId();
    unit.examineBuffer(number, OverwriteMode{overwriteMode}, found, status);
    if (status.failed()) return nullptr;
    const u32 list = registry.getBufList(id);
    const ImageRef image = list ? registry.getBufferImage(list, found.index, status) : nullptr;
    registry.setBufferHeld(id, true, status);
    if (status.ok()) return image;
    unit.releaseBuffer(status);
    return nullptr;
}

void releaseForTessel(GrabixAcqUnit& unit, Status& status)
{
    TslInterfaceRegistry& registry = TslInterfaceRegistry::get();
    if (!registry.isBufferHeld(unit.getInterfaceId(), status)) return;
    unit.releaseBuffer(status);
    registry.setBufferHeld(unit.getInterfaceId(), false, status);
}

EXPORT int32_t imgInterfaceOpen_Tsl(const char* name, uint32_t* interfaceId)
{
    return guarded([&] {
        Status status;
        const auto open = [&](Status& s) { s.merge(imgInterfaceOpen(name, interfaceId)); };
        const auto close = [&](Status&) { imgClose(std::exchange(*interfaceId, 0), withResources); };
        const auto addEntry = [&](Status&) { TslInterfaceRegistry::get().addInterface(*interfaceId); };
        const auto removeEntry = [&](Status&) { TslInterfaceRegistry::get().removeInterface(*interfaceId); };
        const auto registerCleanup = [&](Status& s) {
            runtimeRegisterCleanup(onProgramEnd, *interfaceId, TSL_CLEANUP_AT_END, s);
        };
        // The cleanup is registered last, because the run time may call it at once, and it closes only interfaces that
        // are in the registry.
        runSteps(status, {{open, close}, {addEntry, removeEntry}, {registerCleanup}});
        if (status.ok()) grabixuDisable32bitPhysMemLimitEnforcement(*interfaceId);
        return convertStatus(status.code());
    });
}

// Removes the interface from the registry even if it was already closed in another way, for example by imgClose().
EXPORT int32_t imgClose_Tsl(uint32_t id, uint32_t freeResources)
{
    return guarded([&] {
        const u32 interfaceId = interfaceOf(id);
        // Hold the board until the interface has left the registry. Otherwise, another thread could open the port
        // meanwhile, get the same id, and lose its new entry.
        const BoardReference held = GrabixBoard::holdBoardOf(id);
        const i32 result = imgClose(interfaceId, freeResources);
        TslInterfaceRegistry& registry = TslInterfaceRegistry::get();
        if (!registry.hasInterface(interfaceId)) return result;
        imgDisposeBufList(registry.removeInterface(interfaceId), withResources);
        Status ignored;
        runtimeRegisterCleanup(onProgramEnd, interfaceId, TSL_CLEANUP_WITHDRAW, ignored);
        return result;
    });
}

EXPORT int32_t imgCreateBufList_Tsl(uint32_t session, uint32_t elementCount, uint32_t* bufferList)
{
    if (const i32 error = imgCreateBufList(elementCount, bufferList)) return error;
    const i32 result = imgAssociateBufListWithInterface_Tsl(session, *bufferList);
    if (result < 0) imgDisposeBufList(std::exchange(*bufferList, 0), withResources);
    return result;
}

EXPORT int32_t imgAssociateBufListWithInterface_Tsl(uint32_t session, uint32_t bufferList)
{
    return withUnit(session, [&](GrabixAcqUnit&, Status& status) { replaceBufList(session, bufferList, status); });
}

EXPORT int32_t imgDisposeBufList_Tsl(uint32_t session)
{
    return withUnit(session, [&](GrabixAcqUnit&, Status& status) {
        Status ignored; // an interface that isn't in the registry has no list
        status.merge(replaceBufList(session, 0, ignored));
    });
}

EXPORT int32_t imgGetBufList_Tsl(uint32_t session, uint32_t* bufferList)
{
    if (!bufferList) return GRABIX_ERROR_NULL_POINTER;
    *bufferList = 0;
    return withUnit(session,
                    [&](GrabixAcqUnit&, Status&) { *bufferList = TslInterfaceRegistry::get().getBufList(session); });
}

EXPORT int32_t imgEnsureEqualBorders_Tsl(uint32_t session)
{
    return withUnit(session, [&](GrabixAcqUnit&, Status& status) {
        TslInterfaceRegistry::get().checkEqualBorders(session, status);
    });
}

EXPORT int32_t imgSessionReleaseBuffer_Tsl(uint32_t session)
{
    return withUnit(session, releaseForTessel);
}
