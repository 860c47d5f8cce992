// The image sensor of the smart camera and its frame rate. Exposures are in milliseconds, and frame rates in frames per
// second.
#include "registry/managers/frame_rate_managers.h"
#include "registry/managers/sensor_managers.h"
#include "registry/rows/unit_rows.h"

AttributeRows smartCameraSensorRows()
{
    return {
        // Partial scan: 0 = the full frame, 1 = half of it, 2 = a quarter of it. Binning: 0 = off, 1 = two lines are
        // combined into one.
        attribute(ID(IMG_ATTR_SENSOR_PARTIAL_SCAN), "Smart Camera Sensor Partial Scan Mode", 1, always, untilArmed,
                  {on(Sorvik, SorvikPartialScan())}),
        attribute(ID(IMG_ATTR_SENSOR_PARTIAL_SCAN_INTERNAL), "Smart Camera Sensor Partial Scan Mode Internal", 1,
                  always, untilArmed, {on(Sorvik, Simple(0u, InRange(0u, 2u, GRABIX_ERROR_SENSOR_BAD_PARTIAL_SCAN)))}),
        attribute(ID(IMG_ATTR_SENSOR_BINNING), "Smart Camera Sensor Binning Mode", 1, always, untilArmed,
                  {on(Sorvik, SorvikBinning())}),
        attribute(ID(IMG_ATTR_SENSOR_BINNING_INTERNAL), "Smart Camera Sensor Binning Mode Internal", 1, always,
                  untilArmed, {on(Sorvik, Simple(0u, InRange(0u, 1u, GRABIX_ERROR_SENSOR_BAD_BINNING)))}),

        attribute(ID(IMG_ATTR_SENSOR_EXPOSURE), "Smart Camera Sensor Exposure", 1, always, always,
                  {on(Sorvik, SorvikExposure(5.0))}),
        attribute(ID(IMG_ATTR_SENSOR_EXPOSURE_MIN), "Smart Camera Sensor Exposure Minimum", 2, always, never,
                  {on(Sorvik, SorvikExposureMin())}),
        attribute(ID(IMG_ATTR_SENSOR_EXPOSURE_MAX), "Smart Camera Sensor Exposure Maximum", 2, always, never,
                  {on(Sorvik, SorvikExposureMax())}),
        attribute(ID(IMG_ATTR_SENSOR_EXPOSURE_INC), "Smart Camera Sensor Exposure Increment", 2, always, never,
                  {on(Sorvik, SorvikExposureInc())}),

        attribute(ID(IMG_ATTR_SENSOR_GAIN), "Smart Camera Sensor Gain", 1, always, always, {on(Sorvik, SorvikGain(0))}),
        attribute(ID(IMG_ATTR_SENSOR_GAIN_MAX), "Smart Camera Sensor Gain Maximum", 2, always, never,
                  {on(Sorvik, SorvikGainMax())}),
        attribute(ID(IMG_ATTR_SENSOR_BRIGHTNESS), "Smart Camera Sensor Brightness", 2, always, always,
                  {on(Sorvik, SorvikBrightness(0))}),
        attribute(ID(IMG_ATTR_SENSOR_BRIGHTNESS_MAX), "Smart Camera Sensor Brightness Maximum", 2, always, never,
                  {on(Sorvik, Simple(31u))}),

        attribute(ID(IMG_ATTR_FRAME_RATE), "Smart Camera Frame Rate", 1, always, always,
                  {on(Sorvik, SorvikFrameRateUserOnly())}),
        attribute(ID(IMG_ATTR_FRAME_RATE_INTERNAL), "Smart Camera Frame Rate Internal", 8, always, always,
                  {on(Sorvik, SorvikFrameRateInternal(60.0))}),
        attribute(ID(IMG_ATTR_FIXED_FRAME_RATE_MODE), "Smart Camera Fixed Frame Rate Mode", 1, always, always,
                  {on(Sorvik, SorvikFixedFrameRateMode(false))}),
        attribute(ID(IMG_ATTR_MIN_FRAME_RATE), "Smart Camera Minimum Frame Rate", 2, always, never,
                  {on(Sorvik, Simple(0.012))}),
        attribute(ID(IMG_ATTR_MAX_FRAME_RATE), "Smart Camera Maximum Frame Rate", 1, always, never,
                  {on(Sorvik, SorvikMaxFrameRate())}),

        attribute(ID(IMG_ATTR_SEND_SOFTWARE_TRIGGER), "Smart Camera Send Software Trigger", 1, never, always,
                  {on(Sorvik, SorvikSendSoftwareTrigger())}),
    };
}
