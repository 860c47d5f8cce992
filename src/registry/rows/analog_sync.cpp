// How the analog boards synchronize with the lines and the pixels of the video signal. Also, for all models, whether
// images go to the computer's memory or stay in the board's own memory.
#include "registry/managers/acquisition_status_managers.h"
#include "registry/managers/line_geometry_managers.h"
#include "registry/managers/scan_mode_managers.h"
#include "registry/managers/video_front_end_managers.h"
#include "registry/rows/unit_rows.h"

namespace {

AttributeRegistryRecord option(AttributeName name, const char* displayName, Models models, u32 writeStates,
                               bool initially)
{
    return attribute(name, displayName, 2, always, writeStates, {on(models, Simple(initially))});
}

constexpr u32 onboardClock = 0, externalClock = 1, internalClock = 2, doubledInternalClock = 3;

template <class Validator>
auto pixelClock(Validator validator)
{
    return Simple(internalClock, validator);
}

template <class Validator>
auto lockMode(Validator validator)
{
    return Simple(lockToVideo, validator);
}

} // namespace

AttributeRows analogSyncRows()
{
    return {
        attribute(ID(IMG_ATTR_CSYNC_HIGH_TRUE), "CSync Polarity", 2, always, stateOpen,
                  {on(colorAnalog, only(false)), on(monochromeAnalog, Simple(false))}),
        option(ID(IMG_ATTR_HVSYNC_HIGH_TRUE), "Horizontal And Vertical Sync Polarity", monochromeAnalog, stateOpen,
               false),
        option(ID(IMG_ATTR_CLAMP_HIGH_TRUE), "Clamp Polarity", monochromeAnalog, never, false),
        option(ID(IMG_ATTR_BURST_GATE_ENABLED), "Burst Gate Enable", monochromeAnalog, stateOpen, true),
        option(ID(IMG_ATTR_RAW_CSYNC), "CSync Out Source", monochromeAnalog, stateOpen, false),
        option(ID(IMG_ATTR_RAW_CLAMP), "Clamp Pulse Source", monochromeAnalog, stateOpen, true),
        option(ID(IMG_ATTR_EXTERNAL_SYNCS), "Sync Signal Source", monochromeAnalog, stateOpen, false),
        option(ID(IMG_ATTR_WIDE_VSYNC_BLANK), "Vertical Sync Blank Width", monochromeAnalog, stateOpen, true),
        option(ID(IMG_ATTR_NOISE_GATE), "Noise Gate Enable", monochromeAnalog, stateOpen, true),
        option(ID(IMG_ATTR_VCR_MODE), "VCR Mode", with6431, stateOpen, false),
        option(ID(IMG_ATTR_VGA_MODE), "VGA Mode", with6431, stateOpen, false),
        option(ID(IMG_ATTR_FAST_6431_CLK), "6431 Fast Clock", with6431, never, false),
        option(ID(IMG_ATTR_6431_PIN3_OSC), "6431 Pin 3 Oscillator", with6431, never, false),
        option(ID(IMG_ATTR_6431_POWERED_DOWN), "6431 Powered Down", with6431, stateOpen, false),
        option(ID(IMG_ATTR_6431_DIVIDE_BY_4), "6431 Divide By 4", with6431, never, false),
        attribute(ID(IMG_ATTR_6431_FREQ_STD), "6431 Frequency Standard", 2, always, stateOpen,
                  {on(with6431, Simple(0u, InRange(0u, 5u, GRABIX_ERROR_BAD_VIDEO_STANDARD)))}),
        attribute(ID(IMG_ATTR_HDELAY), "Horizontal Sync Delay", 2, always, stateOpen,
                  {on(Relup, Simple(34u, InSignedRange(-64, 63, GRABIX_ERROR_BAD_HDELAY))),
                   on(Somav, Simple(38u, InSignedRange(-64, 63, GRABIX_ERROR_BAD_HDELAY)))}),
        attribute(ID(IMG_ATTR_HDELAY_ZERO_BASED), "Horizontal Sync Delay Zero Based", 2, always, stateOpen,
                  {on(with6431, HDelayZeroBased())}),
        attribute(ID(IMG_ATTR_LOCK_SPEED), "Lock Speed", 2, always, stateOpen,
                  {on(Relup, Simple(1u, InRange(0u, 2u, GRABIX_ERROR_BAD_LOCK_SPEED))),
                   on(group1Analog, Simple(1u, InRange(0u, 3u, GRABIX_ERROR_BAD_LOCK_SPEED)))}),
        attribute(
            ID(IMG_ATTR_LOCK_SELECT), "Lock Select", 8, always, stateOpen,
            {on(colorAnalog, lockMode(EqualTo(lockToVideo, GRABIX_ERROR_BAD_LOCK_MODE))),
             on(Relup, lockMode(InRange(lockToExternalCSync, lockToVideo, GRABIX_ERROR_BAD_LOCK_MODE))),
             on(Somav, lockMode(InSignedRange(i32(lockToExternalHVSyncLinesOnly), 3, GRABIX_ERROR_BAD_LOCK_MODE))),
             on(Pudex, lockMode(ValidLockModePudex(GRABIX_ERROR_BAD_LOCK_MODE)))}),
        attribute(
            ID(IMG_ATTR_PCLK_SOURCE), "Pixel Clock Source", 8, always, stateOpen,
            {on(colorAnalog, pixelClock(EqualTo(internalClock, GRABIX_ERROR_BAD_PIXEL_CLOCK_SOURCE))),
             on(Relup, pixelClock(InRange(externalClock, doubledInternalClock, GRABIX_ERROR_BAD_PIXEL_CLOCK_SOURCE))),
             on(Somav, pixelClock(InRange(onboardClock, doubledInternalClock, GRABIX_ERROR_BAD_PIXEL_CLOCK_SOURCE))),
             on(Pudex, pixelClock(InRange(onboardClock, internalClock, GRABIX_ERROR_BAD_PIXEL_CLOCK_SOURCE)))}),

        attribute(ID(IMG_ATTR_ACQUIRE_TO_SYSTEM_MEMORY), "Acquire To System Memory", 1, always, untilArmed,
                  {on(allModels, AcquireToSystemMemory())}),
        attribute(ID(IMG_ATTR_ONBOARD_HOLDING_BUFFER_PTR), "Onboard Holding Buffer Pointer", 4, always, untilArmed,
                  {on(allModels, OnboardHoldingBufferPtr())}),
    };
}
