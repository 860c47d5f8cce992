// The sources of the four camera control lines. A source is either a trigger line, given by its type and its number, or
// the signal that the unit itself generates for the control line, which is the default.
#include "grabix/signals.h"
#include "registry/managers/serial_pattern_encoder_managers.h"
#include "registry/rows/unit_rows.h"

namespace {

AttributeRegistryRecord sourceType(AttributeName name, const char* displayName)
{
    return attribute(
        name, displayName, 8, always, untilArmed,
        {on(group1 & ~Kimro, only(defaultControlSource)),
         on(Kimro, Simple(defaultControlSource, EqualToListElement({defaultControlSource, GRABIX_SIGNAL_EXTERNAL},
                                                                   GRABIX_ERROR_BAD_CONTROL_LINE_SOURCE))),
         on(thirdGenGrabbers,
            Simple(defaultControlSource, EqualToListElement({defaultControlSource, GRABIX_SIGNAL_EXTERNAL,
                                                             GRABIX_SIGNAL_SYNLINK, GRABIX_SIGNAL_ISO_INPUT},
                                                            GRABIX_ERROR_BAD_CONTROL_LINE_SOURCE)))});
}

AttributeRegistryRecord sourceIdentifier(AttributeName name, const char* displayName, u32 line)
{
    return attribute(name, displayName, 8, always, untilArmed,
                     {on(group1, only(line)), on(thirdGenGrabbers, Simple(line, ValidCameraControlSource(line)))});
}

} // namespace

AttributeRows cameraControlLineRows()
{
    return {
        sourceType(ID(IMG_ATTR_CAMERA_CTRL_0_SOURCE_TYPE), "Camera Control Line 0 Source Type"),
        sourceType(ID(IMG_ATTR_CAMERA_CTRL_1_SOURCE_TYPE), "Camera Control Line 1 Source Type"),
        sourceType(ID(IMG_ATTR_CAMERA_CTRL_2_SOURCE_TYPE), "Camera Control Line 2 Source Type"),
        sourceType(ID(IMG_ATTR_CAMERA_CTRL_3_SOURCE_TYPE), "Camera Control Line 3 Source Type"),

        sourceIdentifier(ID(IMG_ATTR_CAMERA_CTRL_0_SOURCE_IDENTIFIER), "Camera Control Line 0 Source ID", 0),
        sourceIdentifier(ID(IMG_ATTR_CAMERA_CTRL_1_SOURCE_IDENTIFIER), "Camera Control Line 1 Source ID", 1),
        sourceIdentifier(ID(IMG_ATTR_CAMERA_CTRL_2_SOURCE_IDENTIFIER), "Camera Control Line 2 Source ID", 2),
        sourceIdentifier(ID(IMG_ATTR_CAMERA_CTRL_3_SOURCE_IDENTIFIER), "Camera Control Line 3 Source ID", 3),

        // If this is true, the eight attributes above have no effect.
        attribute(ID(IMG_ATTR_USE_CC_LINES_DEFAULT_SOURCE), "Camera Control Lines Use Default Source", 8, always,
                  untilArmed, {on(withPatternGenerator, Simple(true))}),
    };
}
