// How the third generation hands over its images, the power that it gives the camera, and what it reports of itself.
#include "registry/managers/serial_pattern_encoder_managers.h"
#include "registry/rows/unit_rows.h"

AttributeRows thirdGenOptionRows()
{
    return {
        attribute(ID(IMG_ATTR_SKIP_ON_EXTRACT), "Smart Camera Skip On Extract", 2, always, untilArmed,
                  {on(Sorvik, Simple(false))}),
        attribute(ID(IMG_ATTR_DISABLE_DSP_PREFETCHING), "Smart Camera Disable DSP Prefetching", 2, always, untilArmed,
                  {on(Sorvik, Simple(false))}),
        attribute(ID(IMG_ATTR_PCIE_CONTIGUOUS_ALLOCATION), "PCIe Contiguous Allocation", 2, always, untilArmed,
                  {on(thirdGenGrabbers, Simple(false))}),

        // The bytes in which the driver counts the transferred buffers; fewer than 8 count as 8.
        attribute(ID(IMG_ATTR_TRANSFER_COUNT_SIZE), "Transfer Count Size", 2, always, untilArmed,
                  {on(thirdGeneration, Simple(8u))}),
        attribute(ID(IMG_ATTR_DISABLE_TRANSFER_STATUS), "Disable Status Transfer", 2, always, untilArmed,
                  {on(latestGrabbers, Simple(false))}),

        // 0 standard, 1 the other order of ten taps, 2 PoCL-Lite, which powers the camera whatever the next one says.
        attribute(ID(IMG_ATTR_BIT_MAPPING), "Bit Mapping", 8, always, whileOpen, {on(Pexul | Qorba, Simple(0u))}),
        attribute(ID(IMG_ATTR_POCL_ENABLE_INTERNAL), "Power Over CameraLink Enable", 2, always, whileOpen,
                  {on(latestGrabbers, Simple(false))}),
        attribute(ID(IMG_ATTR_POCL_STATUS), "Power Over CameraLink Status", 1, always, never,
                  {on(thirdGenGrabbers, PoCLStatus())}),

        attribute(ID(IMG_ATTR_BOARD_HEALTH_MONITOR), "Board Health Monitor", 8, always, never,
                  {on(thirdGenGrabbers, BoardHealthMonitor())}),
        attribute(ID(IMG_ATTR_PG_MISSED_LINE_TRIGGER_COUNT), "Pattern Generation Missed Line Tigger Count", 8, always,
                  never, {on(thirdGenGrabbers, PGMissedLineTriggerCount())}),
        attribute(ID(IMG_ATTR_SUPPORTS_PULSE_UPDATE), "Supports Pulse Generation Updates", 1, always, never,
                  {on(secondGeneration, Simple(false)), on(thirdGeneration, PGUpdateSupport())}),
    };
}
