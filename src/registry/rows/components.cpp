// The number and the size of a pixel's components, the numbers into which the analog front end converts black and
// white, and the layout of the camera's taps.
#include "registry/managers/analog_range_managers.h"
#include "registry/managers/pixel_format_managers.h"
#include "registry/managers/scan_mode_managers.h"
#include "registry/managers/tap_managers.h"
#include "registry/rows/unit_rows.h"

namespace {

// All checks of the bits per component below report this code, whether they compare with one
// value, a list or a range.
constexpr i32 badComponentBits = GRABIX_ERROR_BAD_BITS_PER_COMPONENT;

} // namespace

// The counts of this table and the bits per pixel in lookupTableRows have to agree. A color model
// has 3 components and 1 phantom component of 8 bits each, which makes (3 + 1) * 8 = 32, the start
// value there. The other models have 1 component and no phantom.
AttributeRows componentRows()
{
    // What passes as bits per component depends on the model: 12 is within 8 to 16 on `Hesk`, but
    // isn't in the list {8, 10} of `group1Analog`. The front end has its own number on analog
    // models, so it can stay at 10 on `group1Analog` while a component has 8 bits. On the other
    // models it redirects to the bits per component, and the two can't differ.
    return {
        attribute(ID(IMG_ATTR_NUM_COMPONENTS), "Number Of Components", 8, always, untilArmed,
                  {on(colorAnalog, Simple(3u)), on(allModels & ~colorAnalog, Simple(1u))}),
        // Phantom components take up space in a pixel, but carry no color.
        attribute(ID(IMG_ATTR_PHANTOM_COMPONENTS), "Number Of Phantom Components", 8, always, untilArmed,
                  {on(colorAnalog, Simple(1u)), on(allModels & ~colorAnalog, Simple(0u))}),

        attribute(ID(IMG_ATTR_BITS_PER_COMPONENT), "Bits Per Component", 8, always, stateOpen,
                  {on(colorAnalog | Relup, BitsPerComponent(EqualTo(8u, badComponentBits))),
                   on(group1Analog | Sorvik, BitsPerComponent(EqualToListElement({8, 10}, badComponentBits))),
                   on(Hesk, BitsPerComponent(InRange(8u, 16u, badComponentBits))),
                   on(Jalvo | Mivra, BitsPerComponent(InRange(8u, 32u, badComponentBits))),
                   on(Kimro | twoTapGrabbers, BitsPerComponent(InRange(8u, 24u, badComponentBits))),
                   on(multiTapGrabbers, BitsPerComponent(InRange(8u, 64u, badComponentBits)))}),
        attribute(ID(IMG_ATTR_FRONT_END_BITS_PER_COMPONENT), "Front End Bits Per Component", 8, always, stateOpen,
                  {on(colorAnalog | Relup, Simple(8u)), on(group1Analog, Simple(10u)),
                   on(allModels & ~analogGrabbers, Redirect<u32>(IMG_ATTR_BITS_PER_COMPONENT))}),

        attribute(ID(IMG_ATTR_ADC_BLACK), "ADC Black Value", 8, always, stateOpen,
                  {on(group1Analog, ADCBlackGroup1Analog())}),
        attribute(ID(IMG_ATTR_ADC_WHITE), "ADC White Value", 8, always, stateOpen,
                  {on(group1Analog, ADCWhiteGroup1Analog())}),

        attribute(ID(IMG_ATTR_TAP_DEMYSTIFY_TYPE), "Tap Configuration Type", 8, always, stateOpen,
                  {on(allModels, TapDemystifyType(0))}),
        attribute(ID(IMG_ATTR_INTERLACED), "Interlaced Camera", 8, always, untilArmed,
                  {on(allModels, Interlaced(true))}),
    };
}
