// The shaft encoder. Each unit has its own IMG_ATTR_ENCODER_ENABLE and divide factor. All units of a board share the
// counter, and so the position, the polarities, the filter and the counting mode. On boards without an encoder, all of
// these attributes exist, but fail with GRABIX_ERROR_NO_ENCODER.
#include "registry/managers/serial_pattern_encoder_managers.h"
#include "registry/rows/unit_rows.h"

AttributeRows encoderRows()
{
    return {
        attribute(ID(IMG_ATTR_ENCODER_ENABLE), "Encoder Enable", 2, always, always, {on(allModels, EncoderEnable())}),
        attribute(ID(IMG_ATTR_ENCODER_PHASE_A_POLARITY), "Encoder Phase A Polarity", 1, always, always,
                  {on(allModels, EncoderPolarity(0))}),
        attribute(ID(IMG_ATTR_ENCODER_PHASE_B_POLARITY), "Encoder Phase B Polarity", 1, always, always,
                  {on(allModels, EncoderPolarity(1))}),
        attribute(ID(IMG_ATTR_ENCODER_FILTER), "Encoder Filter", 1, always, always, {on(allModels, EncoderFilter())}),
        attribute(ID(IMG_ATTR_ENCODER_DIVIDE_FACTOR), "Encoder Divide Factor", 1, always, always,
                  {on(allModels, EncoderDivideFactor())}),
        attribute(ID(IMG_ATTR_ENCODER_COUNTING_MODE), "Encoder Counting Mode", 2, always, always,
                  {on(allModels, EncoderCountingMode())}),
        attribute(ID(IMG_ATTR_ENCODER_POSITION), "Encoder Position", 1, always, never,
                  {on(allModels, EncoderPosition())}),
        attribute(ID(IMG_ATTR_ENCODER_POSITION_AS_U32), "Encoder Position U32", 8, always, never,
                  {on(allModels, RedirectU32ToU64(IMG_ATTR_ENCODER_POSITION))}),
    };
}
