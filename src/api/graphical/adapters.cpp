// Variants of other exported functions for Tessel programs. They use its data handles, or do the work of several calls.
#include <atomic>
#include <cstring>
#include <span>
#include <string_view>

#include "api/export_frame.h"
#include "api/graphical/run_time.h"
#include "api/pulses.h"
#include "attributes/attribute_ids.h"
#include "configfiles/camera_strings.h"
#include "grabix/grabix.h"
#include "grabix/tools.h"

namespace {

std::atomic<bool> isAttributeFilterOn{true};

template <class Block>
void disposeHandle(Block**& handle, Status& status)
{
    runtimeDisposeDataHandle(reinterpret_cast<void**>(handle), status);
    if (status.ok()) handle = nullptr;
}

// Replaces the handle by a new one. Its block of memory contains the number of values, followed by the values.
template <class Block, class Value>
void replaceHandle(Block**& handle, std::span<const Value> values, Status& status)
{
    disposeHandle(handle, status);
    void** const newHandle = runtimeNewDataHandle(sizeof(u32) + values.size_bytes(), status);
    if (!newHandle) return;
    auto* const count = static_cast<u32*>(*newHandle);
    *count = static_cast<u32>(values.size());
    std::memcpy(count + 1, values.data(), values.size_bytes());
    handle = reinterpret_cast<Block**>(newHandle);
}

bool isForSmartCamera(u64 context)
{
    Status query, ignored;
    TslString** handle = runtimeGetTargetClassName(context, query);
    const bool answered = query.ok() && handle && *handle;
    const auto name = answered ? std::string_view((*handle)->text, (*handle)->length) : std::string_view();
    // Compatibility: a shortened name such as "QX.RT" is accepted too, so this isn't reversed by mistake.
    const bool isSmartCamera = !name.empty() && std::string_view("QX.RT.SmartCamera").starts_with(name);
    disposeHandle(handle, ignored);
    return isSmartCamera;
}

struct ScalingAndROI {
    Opening opening;
    u32 channel, hScale, vScale, height, left, top, width;
};

u32 restoreScalingAndROI(u32 session, i32, u32, void* record)
{
    const std::unique_ptr<ScalingAndROI> kept(static_cast<ScalingAndROI*>(record));
    withUnit(kept->opening, [&](GrabixAcqUnit&, Status&) {
        imgSetAttribute2(session, IMG_ATTR_CHANNEL, kept->channel);
        imgSetAttribute2(session, IMG_ATTR_HSCALE, kept->hScale);
        imgSetAttribute2(session, IMG_ATTR_VSCALE, kept->vScale);
        grabixuSessionConfigureROIInternal(session, kept->top, kept->left, kept->height, kept->width);
    });
    return 0;
}

} // namespace

EXPORT int32_t imgSessionCopyAreaTslHelper(uint32_t session, uint32_t index, uint32_t top, uint32_t left,
                                           uint32_t height, uint32_t width, void* const* destination,
                                           uint32_t rowPixels, uint32_t waitForNext)
{
    if (!destination) return GRABIX_ERROR_NULL_POINTER;
    return imgSessionCopyArea(session, index, top, left, height, width, *destination, rowPixels, waitForNext);
}

EXPORT int32_t imgPopScalingAndROIOnFinished_Tsl(uint32_t session, uint32_t channel, uint32_t hScale, uint32_t vScale,
                                                 uint32_t height, uint32_t left, uint32_t top, uint32_t width)
{
    return guarded([&] {
        auto* const record = new ScalingAndROI{Opening(session), channel, hScale, vScale, height, left, top, width};
        const i32 result = imgSessionWaitSignalAsync(session, GRABIX_ACQUISITION_DONE, GRABIX_ACTIVE_HIGH,
                                                     restoreScalingAndROI, record);
        if (result < 0) delete record;
        return result;
    });
}

EXPORT int32_t grabixuConfigureFilter_Tsl(int32_t set, uint32_t* value)
{
    if (set && !value) return GRABIX_ERROR_NULL_POINTER;
    if (set) isAttributeFilterOn = *value != 0;
    if (!set && value) *value = isAttributeFilterOn;
    return 0;
}

EXPORT int32_t grabixuGetFilteredIDs_Tsl(uint32_t, uint32_t* filtered, TslIntArray*** ids, uint64_t context)
{
    if (!filtered || !ids) return GRABIX_ERROR_NULL_POINTER;
    *filtered = 0;
    if (!isAttributeFilterOn) return 0;
    guarded([&] {
        const AttributeIds found =
            isForSmartCamera(context) ? collectSorvikFilteredIds() : collectFrameGrabberFilteredIds();
        Status status;
        replaceHandle<TslIntArray, u32>(*ids, std::vector<u32>(found.begin(), found.end()), status);
        *filtered = status.ok();
        return 0;
    });
    return 0;
}

EXPORT int32_t imgStoreCameraConfigToString_Tsl(uint32_t session, TslString*** text)
{
    if (!text) return GRABIX_ERROR_NULL_POINTER;
    return withUnit(session, [&](GrabixAcqUnit& unit, Status& status) {
        replaceHandle<TslString, char>(*text, storeCameraConfigToString(unit, status), status);
    });
}

EXPORT int32_t imgPulseStart_Tsl(uint32_t session, uint32_t timebase, uint32_t delay, uint32_t width, uint32_t gateType,
                                 uint32_t gate, uint32_t gatePolarity, uint32_t outputType, uint32_t output,
                                 uint32_t outputPolarity, uint32_t mode, uint32_t* pulse)
{
    if (!pulse) return GRABIX_ERROR_NULL_POINTER;
    const PulseRequest request{timebase,       delay, width, {gateType, gate}, gatePolarity, {outputType, output},
                               outputPolarity, mode};
    u32 newPulse = 0;
    if (const i32 error = createPulse(request, Pulse::Disposal::withSession, &newPulse)) return error;
    const i32 result = imgPulseStart(newPulse, session);
    if (result < 0)
        imgPulseDispose(newPulse);
    else
        *pulse = newPulse;
    return result;
}

EXPORT int32_t imgPulseUpdate_Tsl(uint32_t pulse, uint32_t session, uint32_t timebase, uint32_t delay, uint32_t width)
{
    return guarded([&]() -> i32 {
        const std::shared_ptr<Pulse> found = PulseRegistry::get().find(pulse);
        if (!found) return GRABIX_ERROR_INVALID_PULSE_ID;
        if (found->parameters().timebase != timebase) return GRABIX_ERROR_BAD_PULSE_TIMEBASE;
        return imgPulseUpdate(pulse, session, delay, width);
    });
}
