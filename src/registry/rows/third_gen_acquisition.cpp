// Further options of an acquisition, most of them for the third generation, and limits that differ between the
// generations.
#include "registry/managers/acquisition_status_managers.h"
#include "registry/managers/pixel_format_managers.h"
#include "registry/managers/scan_mode_managers.h"
#include "registry/rows/unit_rows.h"

AttributeRows thirdGenAcquisitionRows()
{
    return {
        // ---- Signals.
        attribute(ID(IMG_ATTR_DVAL_MODE), "CameraLink ThirdGen Data Valid Mode", 8, always, stateOpen,
                  {on(thirdGenGrabbers,
                      Simple(0u, AllowedByFirmware(capability::dataValidMode, GRABIX_ERROR_BAD_DVAL_MODE)))}),
        attribute(ID(IMG_ATTR_TRIG_GEN_REARM_SOURCE), "Trigger Generator Rearm Source", 8, always, stateOpen,
                  {on(thirdGeneration, Simple(0u, InRange(0u, 1u, GRABIX_ERROR_BAD_REARM_SOURCE)))}),
        attribute(ID(IMG_ATTR_ASM_GATE_SOURCE), "Acquisition State Machine Gate Source", 8, always, stateOpen,
                  {on(thirdGeneration, Simple(0u, InRange(0u, 4u, GRABIX_ERROR_BAD_GATE_SOURCE)))}),
        attribute(ID(IMG_ATTR_CL_SUPPORTED_BAUD_RATES), "CameraLink Supported Baud Rates", 2, always, never,
                  {on(cameraLink & ~latestGrabbers, Simple(0x1Fu)), on(latestGrabbers, Simple(0xFFu))}),
        attribute(ID(IMG_ATTR_DPA_OFFSET), "Dynamic Phase Aligner Offset", 8, always, stateOpen,
                  {on(Pudex, Simple(16u, InRange(0u, 63u, GRABIX_ERROR_BAD_PHASE_ALIGNER_OFFSET)))}),
        attribute(ID(IMG_ATTR_LOCK_DETECT_TIME), "Maximum Video Lock Detection Time", 8, always, stateOpen,
                  {on(Pudex, Simple(0u))}),
        attribute(ID(IMG_ATTR_LINESCAN_HOLD_VROI_HIGH), "Linescan Hold VROI High", 2, always, untilArmed,
                  {on(withoutSynlink, only(false)), on(group1, LinescanHoldVROIHigh(true))}),

        // ---- The unit and its buffers.
        attribute(ID(IMG_ATTR_CURRENT_PORT_NUM), "Current Port Number", 1, always, never,
                  {on(allModels, CurrentAcqUnitNum())}),
        attribute(ID(IMG_ATTR_CONFIG_DELAY), "Configuration Delay", 8, always, stateOpen, {on(allModels, Simple(0u))}),
        attribute(ID(IMG_ATTR_MAX_NUM_BUFFERS), "Maximum Number Of Buffers", 8, always, never,
                  {on(secondGeneration, Simple(0xFFFFFFFF)), on(thirdGeneration, Simple(0xFFFFu))}),
        attribute(ID(IMG_ATTR_MAX_SKIP_COUNT), "Maximum Skip Count", 8, always, never,
                  {on(secondGeneration, Simple(255u)), on(thirdGeneration, Simple(0u))}),
        attribute(ID(IMG_ATTR_PAGE_LOCK_WITH_KERNEL_ADDR), "Page Lock With Kernel Address", 8, always, untilArmed,
                  {on(allModels, Simple(false))}),
        attribute(ID(IMG_ATTR_EXTENDED_MEMORY_ALLOCATION), "Extended Memory Allocation", 2, always, untilArmed,
                  {on(allModels, RedirectInverted(IMG_ATTR_PAGE_LOCK_WITH_KERNEL_ADDR))}),
    };
}
