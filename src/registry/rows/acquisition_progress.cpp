// How images are stored in buffers, and how far an acquisition has come.
#include "registry/managers/acquisition_status_managers.h"
#include "registry/managers/line_geometry_managers.h"
#include "registry/managers/sensor_managers.h"
#include "registry/rows/unit_rows.h"

namespace {

AttributeRegistryRecord scaling(AttributeName name, const char* displayName)
{
    return attribute(name, displayName, 1, always, untilArmed,
                     {on(secondGeneration, Scaling({1, 2, 4, 8})), on(thirdGenGrabbers, Scaling({1})),
                      on(Sorvik, only(1u, GRABIX_ERROR_BAD_SCALE))});
}

} // namespace

AttributeRows acquisitionProgressRows()
{
    return {
        // ---- Images in buffers.
        scaling(ID(IMG_ATTR_HSCALE), "Horizontal Scaling Factor"),
        scaling(ID(IMG_ATTR_VSCALE), "Vertical Scaling Factor"),
        attribute(ID(IMG_ATTR_START_FIELD), "Start Field", 1, always, untilArmed,
                  {on(frameGrabbers, Simple(1u, InRange(0u, 1u, GRABIX_ERROR_BAD_START_FIELD)))}),
        attribute(ID(IMG_ATTR_INVERT), "Invert", 1, always, untilArmed, {on(frameGrabbers, Simple(false))}),
        attribute(ID(IMG_ATTR_ROWBYTES), "Row Bytes", 4, always, untilArmed, {on(allModels, RowBytes())}),
        attribute(ID(IMG_ATTR_XOFF_BUFFER), "Buffer X Offset", 4, always, untilArmed, {on(allModels, Simple(0u))}),
        attribute(ID(IMG_ATTR_YOFF_BUFFER), "Buffer Y Offset", 4, always, untilArmed, {on(allModels, Simple(0u))}),

        // ---- The list of buffers.
        attribute(ID(IMG_ATTR_CURRENT_BUFLIST), "Current Buffer List", 1, always, never,
                  {on(allModels, CurrentBufList())}),
        attribute(ID(IMG_ATTR_NUM_BUFFERS), "Number Of Buffers", 1, always, never,
                  {on(allModels, NumBuffersInCurrentBufList())}),
        attribute(ID(IMG_ATTR_FREE_BUFFERS), "Free Buffers", 4, always, never, {on(allModels, Simple(0x7FFFFFFFu))}),

        // ---- Progress.
        attribute(ID(IMG_ATTR_ACQ_IN_PROGRESS), "Acquisition In Progress", 1, always, never,
                  {on(allModels, GetAcqInProgress())}),
        attribute(ID(IMG_ATTR_FRAME_COUNT), "Frame Count", 1, sinceAcquiring, never, {on(allModels, FrameCount())}),
        attribute(ID(IMG_ATTR_LAST_VALID_BUFFER), "Last Valid Buffer", 1, sinceAcquiring, never,
                  {on(allModels, GetLastBufferIndex())}),
        attribute(ID(IMG_ATTR_LOST_FRAMES), "Lost Frames", 1, always, never, {on(allModels, LostFrames())}),
        attribute(ID(IMG_ATTR_FRAMEWAIT_MSEC), "Frame Timeout", 1, always, untilArmed,
                  {on(frameGrabbers, Simple(100u)), on(Sorvik, SorvikFrameTimeout(1000))}),

        unusedAttribute(ID(IMG_ATTR_LINE_COUNT), "Line Count"),
        unusedAttribute(ID(IMG_ATTR_CALLBACK), "Callback"),
        unusedAttribute(ID(IMG_ATTR_TRIGGER_MODE), "Trigger Mode"),
    };
}
