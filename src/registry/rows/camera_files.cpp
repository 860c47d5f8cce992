// The camera files of a unit, what they say about the camera, and further options in them.
#include "registry/managers/acquisition_status_managers.h"
#include "registry/managers/line_geometry_managers.h"
#include "registry/managers/region_managers.h"
#include "registry/managers/video_front_end_managers.h"
#include "registry/rows/unit_rows.h"

namespace {

// Analog boards have a default file for each of the four channels, and the other models only for channel 0.
AttributeRegistryRecord cameraFile(AttributeName name, const char* displayName, u32 channel)
{
    const auto firstOnly = [channel](const char* file) { return Simple(channel == 0 ? file : ""); };
    return attribute(name, displayName, 8, always, stateOpen,
                     {on(withoutSynlink, Simple("rs170.qcf")), on(Somav, Simple("RS-170(Somav).qcf")),
                      on(Pudex, Simple("RS-170(Pudex).qcf")), on(parallelDigital, firstOnly("Redlake ES 1.0.qcf")),
                      on(group1CameraLink, firstOnly("Cohu 7700CL.qcf")),
                      on(twoTapGrabbers, firstOnly("Adimec 1000M Single.qcf")),
                      on(multiTapGrabbers, firstOnly("Basler A504k.qcf")), on(Sorvik, firstOnly("img0.qcf"))});
}

} // namespace

AttributeRows cameraFileRows()
{
    return {
        // ---- The camera.
        cameraFile(ID(IMG_ATTR_CH0_CAMERA_FILE), "Channel 0 Camera File", 0),
        cameraFile(ID(IMG_ATTR_CH1_CAMERA_FILE), "Channel 1 Camera File", 1),
        cameraFile(ID(IMG_ATTR_CH2_CAMERA_FILE), "Channel 2 Camera File", 2),
        cameraFile(ID(IMG_ATTR_CH3_CAMERA_FILE), "Channel 3 Camera File", 3),
        attribute(ID(IMG_ATTR_CAMERA_MANUFACTURER), "Camera Manufacturer", 8, always, stateOpen,
                  {on(frameGrabbers, Simple("")), on(Sorvik, Simple("Corvane"))}),
        attribute(ID(IMG_ATTR_CAMERA_MODEL), "Camera Model", 8, always, stateOpen,
                  {on(frameGrabbers, Simple("")), on(Sorvik, Simple("Sevrin Series"))}),
        attribute(ID(IMG_ATTR_CAMERA_FILE_CREATION_DATE), "Camera File Creation Date", 8, always, stateOpen,
                  {on(allModels, Simple(""))}),

        // ---- The unit.
        attribute(ID(IMG_ATTR_INTERFACE_ID), "Interface ID", 8, always, never, {on(allModels, InterfaceID())}),
        attribute(ID(IMG_ATTR_HAS_SERIAL_PORT), "Has Serial Port", 8, always, never,
                  {on(digitalGrabbers, Simple(true)), on(analogGrabbers | Sorvik, Simple(false))}),
        attribute(ID(IMG_ATTR_INTERLACED_CAPABLE), "Interlaced Capable", 8, always, stateOpen,
                  {on(analogGrabbers, Simple(true)), on(digitalGrabbers | Sorvik, Simple(false))}),
        attribute(ID(IMG_ATTR_DETECT_VIDEO), "Video Detection", 8, always, never,
                  {on(with6431, DetectAnalogVideo(true)), on(Pudex, DetectAnalogVideo(false)),
                   on(allModels & ~monochromeAnalog, Redirect<Bool32>(IMG_ATTR_PCLK_DETECT))}),

        // ---- Signals and timing.
        attribute(ID(IMG_ATTR_INPUT_CSYNC), "Input CSYNC", 8, always, stateOpen,
                  {on(Tavik | Hesk, only(true)), on(Relup | Gorup, Simple(true))}),
        attribute(ID(IMG_ATTR_FREERUN_GENLOCK), "Free Run Generation Lock", 8, always, stateOpen,
                  {on(colorAnalog, only(false)), on(monochromeAnalog, Simple(false))}),
        attribute(ID(IMG_ATTR_BROOKTREE_SYNC_DETECT_LEVEL), "Brooktree Sync Detection Level", 8, always, stateOpen,
                  {on(Relup, Simple(3u, InRange(0u, 3u, GRABIX_ERROR_BAD_SYNC_LEVEL)))}),
        attribute(ID(IMG_ATTR_VENABLE_GATING_MODE), "Video Enable Gating Mode", 8, always, stateOpen,
                  {on(group1, Simple(0u, InRange(0u, 3u, GRABIX_ERROR_BAD_VENABLE_GATING)))}),
        attribute(ID(IMG_ATTR_SYNCHRONIZE_ENABLES), "Synchronize Enables", 8, always, stateOpen,
                  {on(frameGrabbers, Simple(false))}),
        attribute(ID(IMG_ATTR_SWAP_COLUMNS), "Swap Columns", 8, always, stateOpen, {on(group1, Simple(false))}),
        attribute(ID(IMG_ATTR_UNUSED_CRYSTAL_FREQ), "Unused Crystal Frequency", 8, always, stateOpen,
                  {on(group1, Simple(20.0))}),
        attribute(ID(IMG_ATTR_PLL_COAST), "PLL Coast", 8, always, stateOpen, {on(Pudex, Simple(false))}),
        attribute(ID(IMG_ATTR_PLL_VCO_DIVIDER), "PLL VCO Divider", 8, always, stateOpen,
                  {on(Pudex, Simple(3u, InRange(0u, 3u, GRABIX_ERROR_BAD_VCO_DIVIDER)))}),
        attribute(ID(IMG_ATTR_BHSLEEPTIME), "Bell And Howell Sleep Time", 4, always, always,
                  {on(frameGrabbers, Simple(0u))}),

        // ---- Images.
        attribute(ID(IMG_ATTR_HVSCALE), "Horizontal And Vertical Sync Scaling", 8, always, stateOpen,
                  {on(allModels, HVScale())}),
        attribute(ID(IMG_ATTR_ROI_COMPATIBILITY_MODE), "Region Of Interest Compatibility Mode", 8, always, untilArmed,
                  {on(allModels, ROICompatibilityMode())}),
        attribute(ID(IMG_ATTR_COPY_TO_PHYS), "Copy To Physical Memory", 8, always, untilArmed,
                  {on(allModels, Simple(false))}),
        attribute(ID(IMG_ATTR_MAX_BUF_LIST_ITER), "Maximum Buffer List Iterations", 8, always, untilArmed,
                  {on(allModels, Simple(10u, MinimumBound(1u, GRABIX_ERROR_BAD_BUFFER_LIST_COUNT)))}),
    };
}
