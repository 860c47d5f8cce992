// Interfaces and buffer lists of graphical programs, and the clean-up behind one that is aborted.
#include "api/graphical/interfaces.h"

#include "api/export_frame.h"
#include "api/graphical/interface_registry.h"
#include "api/graphical/run_time.h"
#include "grabix/grabix.h"
#include "grabix/tools.h"
#include "runtime/steps.h"

namespace {

constexpr u32 withResources = 1;

// Gives the status of disposing of the list that there was.
i32 replaceBufList(u32 id, u32 list, Status& status)
{
    return imgDisposeBufList(TslInterfaceRegistry::get().associateBufList(id, list, status), withResources);
}

} // namespace

i32 onProgramAbortThunk(u64 id)
{
    const u32 interfaceId = interfaceOf(static_cast<u32>(id));
    guarded([&] {
        TslInterfaceRegistry& registry = TslInterfaceRegistry::get();
        registry.dropOccurrences(interfaceId); // the close ends their waits, and nobody is there to be told
        if (registry.hasInterface(interfaceId)) imgClose_Tsl(interfaceId, withResources);
        registry.dropOccurrences(interfaceId); // what the program's other threads have posted meanwhile
        return 0;
    });
    return 0;
}

ImageRef examineForEnvironment(GrabixAcqUnit& unit, u32 number, u32 overwriteMode, GrabixAcqUnit::CopiedBuffer& found,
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

void releaseForEnvironment(GrabixAcqUnit& unit, Status& status)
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
        const auto enter = [&](Status&) { TslInterfaceRegistry::get().addInterface(*interfaceId); };
        const auto remove = [&](Status&) { TslInterfaceRegistry::get().removeInterface(*interfaceId); };
        const auto watch = [&](Status& s) {
            runtimeRegisterCleanup(onProgramAbortThunk, *interfaceId, TSL_CLEANUP_AT_END, s);
        };
        // The clean-up comes last: it may be called at once, and closes only what has an entry.
        runSteps(status, {{open, close}, {enter, remove}, {watch}});
        if (status.ok()) grabixuDisable32bitPhysMemLimitEnforcement(*interfaceId);
        return convertStatus(status.code());
    });
}

// The entry goes also when the interface has been closed in another way.
EXPORT int32_t imgClose_Tsl(uint32_t id, uint32_t freeResources)
{
    return guarded([&] {
        const u32 interfaceId = interfaceOf(id);
        const BoardReference held = GrabixBoard::find(id); // whoever opens the port next gets the same id
        const i32 result = imgClose(interfaceId, freeResources);
        TslInterfaceRegistry& registry = TslInterfaceRegistry::get();
        if (!registry.hasInterface(interfaceId)) return result;
        imgDisposeBufList(registry.removeInterface(interfaceId), withResources);
        Status ignored;
        runtimeRegisterCleanup(onProgramAbortThunk, interfaceId, TSL_CLEANUP_WITHDRAW, ignored);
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
        Status ignored; // an interface without an entry has no list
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
    return withUnit(session, releaseForEnvironment);
}
