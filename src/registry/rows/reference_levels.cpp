// The reference levels of the analog boards, the length of a line in the buffer, fields and images of variable height,
// and the thresholds of the binary lookup table.
#include "registry/managers/acquisition_status_managers.h"
#include "registry/managers/analog_reference_managers.h"
#include "registry/managers/line_geometry_managers.h"
#include "registry/managers/lookup_table_managers.h"
#include "registry/managers/scan_mode_managers.h"
#include "registry/rows/unit_rows.h"

namespace {

constexpr u32 blackIndex = 0, whiteIndex = 1;

} // namespace

AttributeRows referenceLevelRows()
{
    return {
        // ---- Reference levels.
        attribute(
            ID(IMG_ATTR_BLACK_REF_VOLT), "Black Reference Volts", 1, always, always,
            {on(colorAnalog, SimpleNotSettableWhenRunning(0.0, EqualTo(0.0, GRABIX_ERROR_BAD_BLACK_REFERENCE))),
             on(Relup, BlackRefVoltageRelup(0.0)),
             on(group1Analog, SimpleNotSettableWhenRunning(0.0, InRangeConstAttr(0.0, IMG_ATTR_MAX_WHITE_REF_VOLTS,
                                                                                 GRABIX_ERROR_BAD_BLACK_REFERENCE)))}),
        attribute(
            ID(IMG_ATTR_WHITE_REF_VOLT), "White Reference Volts", 1, always, always,
            {on(colorAnalog, SimpleNotSettableWhenRunning(0.7, InRangeConstAttr(0.3, IMG_ATTR_MAX_WHITE_REF_VOLTS,
                                                                                GRABIX_ERROR_BAD_WHITE_REFERENCE))),
             on(Relup, WhiteRefVoltageRelup(0.7)),
             on(group1Analog,
                SimpleNotSettableWhenRunning(0.7, InRangeAttrAttr(IMG_ATTR_BLACK_REF_VOLT, IMG_ATTR_MAX_WHITE_REF_VOLTS,
                                                                  GRABIX_ERROR_BAD_WHITE_REFERENCE)))}),
        attribute(ID(IMG_ATTR_BLACK_REF_MILLIVOLT), "Black Reference Millivolts", 8, always, untilArmed,
                  {on(analogGrabbers, ReferenceLevelMillivolt(blackIndex))}),
        attribute(ID(IMG_ATTR_WHITE_REF_MILLIVOLT), "White Reference Millivolts", 8, always, untilArmed,
                  {on(analogGrabbers, ReferenceLevelMillivolt(whiteIndex))}),
        attribute(ID(IMG_ATTR_MAX_WHITE_REF_VOLTS), "White Reference Maximum Volts", 8, always, never,
                  {on(Tavik | Relup, Simple(1.26)), on(group1Analog, Simple(1.4)), on(Gorup, MaxWhiteRefVoltGorup())}),

        // ---- Lines in the buffer.
        attribute(ID(IMG_ATTR_ROWPIXELS), "Row Pixels", 1, always, untilArmed, {on(allModels, RowPixels())}),
        attribute(ID(IMG_ATTR_ROWPIXELS_INTERNAL), "Row Pixels Internal", 8, always, untilArmed,
                  {on(allModels, Simple(unsetRowPixels))}),
        attribute(ID(IMG_ATTR_ROWPIXELS_ALIGNMENT), "Row Pixels Alignment", 1, always, untilArmed,
                  {on(allModels, Simple(0u))}),
        attribute(ID(IMG_ATTR_ROWPIXELS_SUGGESTED_ALIGNMENT), "Row Pixels Suggested Alignment", 1, always, never,
                  {on(thirdGenGrabbers, Simple(64u)), on(secondGeneration | Sorvik, Simple(0u))}),

        // ---- Frames.
        attribute(ID(IMG_ATTR_LAST_VALID_FRAME), "Last Valid Frame", 1, sinceAcquiring, never,
                  {on(allModels, GetLastBufferNum())}),
        attribute(ID(IMG_ATTR_PCLK_DETECT), "Pixel Clock Detection", 1, always, untilArmed,
                  {on(secondGeneration, Simple(true)), on(thirdGeneration, only(true))}),
        attribute(ID(IMG_ATTR_ACQUIRE_FIELD), "Acquire Field", 1, always, untilArmed,
                  {on(frameGrabbers, AcquireField(1)), on(Sorvik, only(2u, GRABIX_ERROR_BAD_ACQUIRE_FIELD))}),
        attribute(ID(IMG_ATTR_VHA_MODE), "Variable Height Acquisition Mode", 1, always, untilArmed,
                  {on(group1, Simple(false, VHAModeAllowedSecondGen())),
                   on(thirdGenGrabbers, Simple(false, VHAModeAllowedThirdGen()))}),
        attribute(ID(IMG_ATTR_VHA_OPTIMIZATION), "Variable Height Acquisition Optimization", 2, always, untilArmed,
                  {on(group1, Simple(false, VHAOptimizationAllowed())), on(thirdGenGrabbers, only(true))}),

        // ---- The binary lookup table, which makes pixels black or white.
        attribute(ID(IMG_ATTR_BIN_THRESHOLD_LOW), "Lookup Table Low Binary Threshold", 1, always, untilArmed,
                  {on(allModels,
                      Simple(0u, InRangeConstAttr(0u, IMG_ATTR_BIN_THRESHOLD_HIGH, GRABIX_ERROR_BAD_LOW_THRESHOLD)))}),
        attribute(ID(IMG_ATTR_BIN_THRESHOLD_HIGH), "Lookup Table High Binary Threshold", 1, always, untilArmed,
                  {on(allModels, BinThresholdHigh())}),
    };
}
