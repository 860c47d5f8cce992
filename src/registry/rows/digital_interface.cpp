// The signals between a unit and its camera: the lines on which they arrive, their polarity, and whether they are
// differential (true) or single-ended (false).
#include "registry/managers/tap_managers.h"
#include "registry/managers/video_front_end_managers.h"
#include "registry/rows/unit_rows.h"

namespace {

// Makes a sync setting of `group1Analog` readable on all models. `source` must be an attribute
// that `group1Analog` has, since the redirect leads there. The result can't be written under this
// id: a change goes through `source`.
AttributeRegistryRecord delayedSync(AttributeName name, const char* displayName, u32 source)
{
    // The source attributes have entries for `group1Analog` only, so the other models need the
    // constant false instead of a redirect. IMG_ATTR_DELAYED_HSYNC starts as true, so the internal
    // horizontal value starts as true on `group1Analog` and is false elsewhere. The vertical one
    // starts as false everywhere.
    return attribute(name, displayName, 8, always, never,
                     {on(group1Analog, Redirect<Bool32>(source)), on(allModels & ~group1Analog, Simple(false))});
}

// Says whether a pair of enable lines is differential. Lines A and B share one setting, and C and
// D the other, so the level can't be chosen for a single line.
AttributeRegistryRecord enableLevel(AttributeName name, const char* displayName)
{
    // Both sets start as differential, but only `parallelDigital` can switch to single-ended.
    // Camera Link transmits its signals differentially, so there false is refused with
    // GRABIX_ERROR_BAD_ENABLE_LEVEL.
    return attribute(
        name, displayName, 8, always, stateOpen,
        {on(parallelDigital, Simple(true)), on(group1CameraLink, onlyTrue(GRABIX_ERROR_BAD_ENABLE_LEVEL))});
}

// `analogModels` is a parameter because enable D differs from A, B and C: its row passes `{}`, an
// empty set, so no analog model gets an entry for it. The digital entries are the same for all
// four lines.
AttributeRegistryRecord enablePolarity(AttributeName name, const char* displayName, Models analogModels)
{
    // The start value depends on the kind of unit: enable A is active low on `group1Analog` and
    // active high on the digital models. On `group1CameraLink` the polarity is fixed, and writing
    // false fails with GRABIX_ERROR_BAD_ENABLE_POLARITY.
    return attribute(name, displayName, 8, always, stateOpen,
                     {on(analogModels, Simple(false)), on(parallelDigital, Simple(true)),
                      on(group1CameraLink, onlyTrue(GRABIX_ERROR_BAD_ENABLE_POLARITY))});
}

} // namespace

// Three kinds of entry recur here. `Simple` holds a setting that can be changed within its check,
// `only` and `onlyTrue` hold one that is fixed on those models, and `Redirect` passes on the value
// of another attribute. A setting that is fixed on one model and free on another therefore has two
// entries with separate models, as in the medium configuration: `Kimro` is held at false, while
// `Mivra` starts at false and can change.
AttributeRows digitalInterfaceRows()
{
    // The noncontinuous line valid redirects to IMG_ATTR_VROI_COUNTS_HROIS, so both ids give one
    // value. Line-valid and frame-valid polarity have separate ids for the second and third
    // generation. Those of the second generation can't be written, and on `group1Digital` the one
    // for line valid comes from its own manager instead of a constant. Fast rearm needs three
    // entries: fixed at false without Synlink, starting as false on `group1` and
    // `thirdGenGrabbers`, and starting as true on `Sorvik`. Modes with a range include both ends,
    // so the write enable mode, which starts at 2, accepts 0 to 3.
    return {
        // ---- Syncs and enables.
        attribute(ID(IMG_ATTR_DELAYED_HSYNC), "Delayed Horizontal Sync", 2, always, stateOpen,
                  {on(group1Analog, Simple(true))}),
        attribute(ID(IMG_ATTR_DELAYED_VSYNC), "Delayed Vertical Sync", 2, always, stateOpen,
                  {on(group1Analog, Simple(false))}),
        delayedSync(ID(IMG_ATTR_DELAYED_LVAL_INTERNAL), "Delayed Horizontal Sync Internal", IMG_ATTR_DELAYED_HSYNC),
        delayedSync(ID(IMG_ATTR_DELAYED_FVAL_INTERNAL), "Delayed Vertical Sync Internal", IMG_ATTR_DELAYED_VSYNC),

        // True if the line-valid signal arrives on enable line A, and false if it arrives on enable line B.
        attribute(ID(IMG_ATTR_LVAL_ON_ENABLEA_INTERNAL), "Line Valid On Enable A Internal", 8, always, stateOpen,
                  {on(analogGrabbers, Simple(true)), on(group1Digital, Simple(false))}),
        attribute(ID(IMG_ATTR_FVAL_ENABLE_INTERNAL), "Frame Valid Enable Internal", 8, always, stateOpen,
                  {on(group1Digital, Simple(0u, InRange(0u, 3u, GRABIX_ERROR_BAD_FVAL_MODE)))}),
        attribute(ID(IMG_ATTR_WRITE_ENABLE_MODE), "Write Enable Mode", 8, always, stateOpen,
                  {on(group1Digital, Simple(2u, InRange(0u, 3u, GRABIX_ERROR_BAD_ENABLE_LINES)))}),
        attribute(ID(IMG_ATTR_SYNC_ENABLES), "Synchronized Enables", 8, always, stateOpen,
                  {on(group1Digital, Simple(true))}),

        attribute(ID(IMG_ATTR_VROI_COUNTS_HROIS), "VROI Counts HROI", 2, always, stateOpen,
                  {on(group1, Simple(false))}),
        attribute(ID(IMG_ATTR_NONCONT_LINE_ENABLES), "Noncontinuous Line Valid", 8, always, stateOpen,
                  {on(group1, Redirect<Bool32>(IMG_ATTR_VROI_COUNTS_HROIS))}),

        // ---- Polarities. True means that a signal is active high.
        enablePolarity(ID(IMG_ATTR_HIGH_TRUE_ENABLEA), "Enable A Polarity", group1Analog),
        enablePolarity(ID(IMG_ATTR_HIGH_TRUE_ENABLEB), "Enable B Polarity", group1Analog),
        enablePolarity(ID(IMG_ATTR_HIGH_TRUE_ENABLEC), "Enable C Polarity", group1Analog),
        enablePolarity(ID(IMG_ATTR_HIGH_TRUE_ENABLED), "Enable D Polarity", {}),

        attribute(ID(IMG_ATTR_HIGH_TRUE_PCLK), "Pixel Clock Polarity", 8, always, stateOpen,
                  {on(group1CameraLink, onlyTrue(GRABIX_ERROR_BAD_PIXEL_CLOCK_POLARITY)),
                   on(allModels & ~group1CameraLink, Simple(true))}),
        attribute(ID(IMG_ATTR_HIGH_TRUE_LVAL_SECOND_GEN), "SecondGen Line Valid Polarity", 8, always, never,
                  {on(analogGrabbers, Simple(false)), on(group1Digital, HighTrueLVALGroup1Digital())}),
        attribute(ID(IMG_ATTR_HIGH_TRUE_LVAL), "ThirdGen Line Valid Polarity", 8, always, stateOpen,
                  {on(thirdGeneration, Simple(true))}),
        attribute(ID(IMG_ATTR_HIGH_TRUE_FVAL_SECOND_GEN), "SecondGen Frame Valid Polarity", 8, always, never,
                  {on(analogGrabbers, Simple(false)), on(group1Digital, Simple(true))}),
        attribute(ID(IMG_ATTR_HIGH_TRUE_FVAL), "ThirdGen Frame Valid Polarity", 8, always, stateOpen,
                  {on(thirdGeneration, Simple(true))}),
        attribute(ID(IMG_ATTR_CL_DVAL_HIGH_TRUE_SECOND_GEN), "CameraLink SecondGen Data Valid Polarity", 8, always,
                  stateOpen, {on(group1CameraLink, Simple(true))}),
        attribute(ID(IMG_ATTR_CL_DVAL_HIGH_TRUE), "CameraLink ThirdGen Data Valid Polarity", 8, always, stateOpen,
                  {on(thirdGenGrabbers, Simple(true))}),

        // ---- Signal levels.
        attribute(ID(IMG_ATTR_MCLK_DIFFERENTIAL), "Master Clock Differential", 8, always, stateOpen,
                  {on(group1Digital, Simple(true))}),
        attribute(ID(IMG_ATTR_PCLK_DIFFERENTIAL), "Pixel Clock Differential", 8, always, stateOpen,
                  {on(group1Analog | parallelDigital, Simple(true)),
                   on(group1CameraLink, onlyTrue(GRABIX_ERROR_BAD_PIXEL_CLOCK_LEVEL))}),
        enableLevel(ID(IMG_ATTR_ENABLE_AB_DIFFERENTIAL), "Enable AB Differential"),
        enableLevel(ID(IMG_ATTR_ENABLE_CD_DIFFERENTIAL), "Enable CD Differential"),
        attribute(ID(IMG_ATTR_DATA_DIFFERENTIAL), "Data Differential", 8, always, stateOpen,
                  {on(Jalvo, Simple(true)), on(Hesk | group1CameraLink, onlyTrue(GRABIX_ERROR_BAD_DATA_LEVEL))}),
        attribute(ID(IMG_ATTR_CTRL_LINES_DIFFERENTIAL), "Control Lines Differential", 8, always, stateOpen,
                  {on(group1Analog | parallelDigital, Simple(true)),
                   on(group1CameraLink | thirdGenGrabbers, onlyTrue(GRABIX_ERROR_BAD_CONTROL_LEVEL))}),
        attribute(ID(IMG_ATTR_SYNCS_DIFFERENTIAL), "Sync Input Differential", 8, always, stateOpen,
                  {on(group1Analog, Simple(true))}),
        attribute(ID(IMG_ATTR_SYNC_OUT_DIFFERENTIAL), "CSYNC And Pixel Clock Output Differential", 8, always, stateOpen,
                  {on(group1Analog, Simple(true))}),
        attribute(ID(IMG_ATTR_ENABLE_SYNC_OUT), "SYNC_OUT Enable", 8, always, stateOpen,
                  {on(group1Analog, Simple(true))}),
        attribute(ID(IMG_ATTR_TRISTATE_CTRL_LINES), "Tristate Control Lines", 8, always, stateOpen,
                  {on(group1, Simple(false))}),

        // ---- Camera Link, channels and timing.
        attribute(ID(IMG_ATTR_CL_IGNORE_DVAL), "Ignore CameraLink Data Valid", 8, always, stateOpen,
                  {on(group1CameraLink, Simple(false))}),
        attribute(ID(IMG_ATTR_CL_TIME_MULTIPLEX), "CameraLink Time Multiplex", 8, always, stateOpen,
                  {on(group1CameraLink, Simple(false))}),
        attribute(ID(IMG_ATTR_CL_MEDIUM_CONFIGURATION), "CameraLink Medium Configuration", 8, always, stateOpen,
                  {on(Kimro, only(false)), on(Mivra, Simple(false))}),
        attribute(ID(IMG_ATTR_CL_DATA_CONFIGURATION), "CameraLink Data Configuration", 8, always, stateOpen,
                  {on(group1CameraLink, Simple(3u, InRange(0u, 3u, GRABIX_ERROR_BAD_CHANNEL_LINK_DATA)))}),

        attribute(ID(IMG_ATTR_NUM_CHANNELS), "Number Of Channels", 8, always, never,
                  {on(group1Analog, Simple(4u)), on(allModels & ~group1Analog, Simple(1u))}),
        attribute(ID(IMG_ATTR_TAP_MUX), "Tap Mux Enable", 8, always, stateOpen, {on(Hesk, TapMux())}),
        attribute(ID(IMG_ATTR_VMASK), "Vertical Sync Mask", 2, always, stateOpen,
                  {on(with6431, Simple(false)), on(Pudex, only(false))}),
        attribute(
            ID(IMG_ATTR_FAST_REARM), "Fast Rearm", 8, always, stateOpen,
            {on(withoutSynlink, only(false)), on(group1 | thirdGenGrabbers, Simple(false)), on(Sorvik, Simple(true))}),
        attribute(ID(IMG_ATTR_PLL_LOCK_DELAY), "PLL Lock Delay", 8, always, stateOpen, {on(group1Analog, Simple(0.0))}),
    };
}
