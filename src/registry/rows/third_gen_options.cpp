// How the third generation transfers images and powers the camera, and what it reports about itself.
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

        // The size in bytes of the counter in which the driver counts transferred buffers. Values below 8 have the
        // effect of 8.
        attribute(ID(IMG_ATTR_TRANSFER_COUNT_SIZE), "Transfer Count Size", 2, always, untilArmed,
                  {on(thirdGeneration, Simple(8u))}),
        attribute(ID(IMG_ATTR_DISABLE_TRANSFER_STATUS), "Disable Status Transfer", 2, always, untilArmed,
                  {on(latestGrabbers, Simple(false))}),

        // 0 = standard, 1 = the alternative order of ten taps, 2 = PoCL-Lite. With 2, the board powers the camera even
        // if IMG_ATTR_POCL_ENABLE_INTERNAL is false.
        attribute(ID(IMG_ATTR_BIT_MAPPING), "Bit Mapping", 8, always, stateOpen, {on(Pexul | Qorba, Simple(0u))}),
        attribute(ID(IMG_ATTR_POCL_ENABLE_INTERNAL), "Power Over CameraLink Enable", 2, always, stateOpen,
                  {on(latestGrabbers, Simple(false))}),
        attribute(ID(IMG_ATTR_POCL_STATUS), "Power Over CameraLink Status", 1, always, never,
                  {on(thirdGenGrabbers, PoCLStatus())}),

        attribute(ID(IMG_ATTR_BOARD_HEALTH_MONITOR), "Board Health Monitor", 8, always, never,
                  {on(thirdGenGrabbers, BoardHealthMonitor())}),
        // Compatibility: applications can see this misspelled name.
        attribute(ID(IMG_ATTR_PG_MISSED_LINE_TRIGGER_COUNT), "Pattern Generation Missed Line Tigger Count", 8, always,
                  never, {on(thirdGenGrabbers, PGMissedLineTriggerCount())}),
        attribute(ID(IMG_ATTR_SUPPORTS_PULSE_UPDATE), "Supports Pulse Generation Updates", 1, always, never,
                  {on(secondGeneration, Simple(false)), on(thirdGeneration, PGUpdateSupport())}),
    };
}
