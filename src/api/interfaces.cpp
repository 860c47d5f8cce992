// Opening and closing interfaces and sessions.
#include <strings.h>

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <string>
#include <vector>

#include "api/export_frame.h"
#include "device/inventory/board_models.h"
#include "grabix/grabix.h"
#include "grabix/tools.h"

namespace {

using OpenBoard = BoardReference(u32 number, u32 port, Status& status);

// A number that doesn't fit must not turn into another that does.
u32 readNumber(const char* text, int base)
{
    return static_cast<u32>(std::min(std::strtoul(text, nullptr, base), 0xFFFFFFFFul));
}

// "boardIndex:10::1" is port 1 of the board at index 16.
BoardReference openInterface(const char* name, Status& status)
{
    const struct {
        std::string prefix;
        OpenBoard* open;
    } kinds[] = {
        {"serial:", GrabixBoard::openBySerialNumber},
        {"boardIndex:", GrabixBoard::openByIndex},
        {"interfaceType:", GrabixBoard::openByInterfaceType},
    };
    for (const auto& [prefix, open] : kinds) {
        if (strncasecmp(name, prefix.c_str(), prefix.size()) != 0) continue;
        const char* const number = name + prefix.size();
        const char* const separator = std::strstr(number, "::");
        return open(readNumber(number, 16), separator ? readNumber(separator + 2, 10) : 0, status);
    }
    status.fail(GRABIX_ERROR_INVALID_INTERFACE);
    return {};
}

// Writes the id that `get` makes of an open unit, 0 for one that isn't.
template <class Get>
i32 giveId(u32 id, u32* result, Get get)
{
    if (!result) return GRABIX_ERROR_NULL_POINTER;
    *result = 0;
    return withUnit(id, [&](GrabixAcqUnit& unit, Status&) { *result = get(unit); });
}

u32 sessionOf(const GrabixAcqUnit& unit)
{
    return unit.getInterfaceId() | InterfaceId::sessionBit;
}

} // namespace

EXPORT int32_t imgInterfaceOpen(const char* name, uint32_t* interfaceId)
{
    return guarded([&]() -> i32 {
        if (!name || !interfaceId) return GRABIX_ERROR_NULL_POINTER;
        *interfaceId = 0;
        Status status;
        const BoardReference reference = openInterface(name, status);
        if (!reference) return status.failed() ? status.code() : GRABIX_ERROR_INVALID_INTERFACE;
        GrabixAcqUnit& unit = reference.unit();
        unit.changeExecutionState(ExecutionState::CameraInitialized, status);
        if (status.failed()) {
            Status ignored;
            reference.board().closeAcqUnit(unit.getChannel(), ImageBuffers::free, ignored);
            return status.code();
        }
        *interfaceId = unit.getInterfaceId();
        return status.code(); // the board may have a warning
    });
}

EXPORT int32_t imgSessionOpen(uint32_t interfaceId, uint32_t* session)
{
    return giveId(interfaceId, session, sessionOf);
}

EXPORT int32_t imgSessionFromInterface(uint32_t interfaceId, uint32_t* session)
{
    return giveId(interfaceId, session, sessionOf);
}

EXPORT int32_t imgInterfaceFromSession(uint32_t session, uint32_t* interfaceId)
{
    return giveId(session, interfaceId, [](const GrabixAcqUnit& unit) { return unit.getInterfaceId(); });
}

EXPORT int32_t imgIsNewStyleInterface(uint32_t id, uint32_t* isOpen)
{
    if (!isOpen) return GRABIX_ERROR_NULL_POINTER;
    *isOpen = withUnit(id, [](GrabixAcqUnit&, Status&) {}) == 0;
    return 0;
}

// A session owns nothing, so closing one closes nothing.
EXPORT int32_t imgClose(uint32_t id, uint32_t freeResources)
{
    return withUnit(id, [&](GrabixAcqUnit& unit, Status& status) {
        if (id & InterfaceId::sessionBit) return;
        unit.board().closeAcqUnit(unit.getChannel(), freeResources ? ImageBuffers::free : ImageBuffers::keep, status);
    });
}

EXPORT int32_t imgInterfaceReset(uint32_t id)
{
    return withUnit(id, [](GrabixAcqUnit& unit, Status& status) {
        unit.changeExecutionState(ExecutionState::Open, status);
        Status own;
        unit.changeExecutionState(ExecutionState::CameraInitialized, own);
        status.merge(own);
    });
}

// ---- All interfaces -----------------------------------------------------------------------------------------------

EXPORT int32_t grabixuCloseAll(void)
{
    return guarded([] {
        GrabixBoard::closeAll();
        return 0;
    });
}

EXPORT int32_t grabixuGetNumOpenedInterfaces(uint32_t* count)
{
    if (!count) return GRABIX_ERROR_NULL_POINTER;
    return guarded([&] {
        *count = GrabixBoard::getNumOpenBoards();
        return 0;
    });
}

EXPORT int32_t grabixuGetSupportedInterfaceTypes(uint32_t* typeCodes, uint32_t* count)
{
    if (!count) return GRABIX_ERROR_NULL_POINTER;
    return guarded([&] {
        std::vector<u32> all;
        for (const BoardModel& model : boardModels()) all.push_back(model.typeCode);
        std::rotate(all.begin(), all.end() - 1, all.end()); // the smart camera comes first
        *count = typeCodes ? std::min(*count, static_cast<u32>(all.size())) : static_cast<u32>(all.size());
        if (typeCodes) std::copy_n(all.begin(), *count, typeCodes);
        return 0;
    });
}
