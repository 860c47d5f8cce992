#include "device/secondgen/roi_ozu.h"

#include <algorithm>

#include "attributes/attribute.h"
#include "device/secondgen/acq_unit_second_gen.h"
#include "device/signals/acquisition_triggers.h"
#include "grabix/attributes.h"
#include "runtime/steps.h"

namespace {

// The pins of the timing chip that are connected to signals of the board.
enum Pin : u32 {
    delayedLineValidPin = 11,
    delayedFrameValidPin = 15,
    lineValidPin = 19,
    lineWindowPin = 20,
    frameWindowPin = 32,
    frameValidPin = 34,
    enableAPin = 35,
    acquisitionGatePin = 38,
};

// While a resource exists, a number stays free for it. So the constructor creates the resources that every window
// needs. Otherwise, pulses could use up the counters. Only configure() allocates these resources, because the unit's
// previous ROI object still exists while this one is created, and may have allocated the same parts.
class OzuBasedROI : public ROI {
public:
    void configure(const Rect& window, Status& status) final;
    void commit(Status& status) override;
    void arm(Status& status) final;
    void uncommit(Status& status) final;
    void unconfigure(Status& status) final;
    void fillAcquisitionSetup(AcquisitionSetupRecord& setup, Status&) override { setup.roiSetupFlag = setupFlag_; }
    Rect coerce(const Rect& window) const final;

protected:
    explicit OzuBasedROI(GrabixAcqUnitSecondGen& unit) : unit_(unit), chip_(unit.board().chip())
    {
        lineValid_->restrictToLine(3); // this trigger can listen to each of the three pins for the line-valid signal
    }

    // Sets up the frame counter for the window. Resources that not every window needs are added to resources_ here.
    virtual void programTiming(const Rect& window, Status& status) = 0;
    virtual void disconnectResources(); // otherwise, connected resources would keep their numbers

    bool isSet(u32 attribute, Status& status) const { return !!unit_.getAttributeBool32(attribute, status); }
    u32 getMinimumTop() const { return unit_.attributeOrZero<Bool32>(IMG_ATTR_SYNCHRONIZE_ENABLES) ? 3 : 2; }

    // Adds a resource that every window needs. configure() then allocates it each time.
    template <class Handle>
    Handle addPermanent(Handle resource)
    {
        permanent_.push_back(resource);
        return resource;
    }
    OzuPinHandle addPermanentPin(u32 pin) { return addPermanent(chip_.createPin(pin)); }

    GrabixAcqUnitSecondGen& unit_;
    OzuResourceManager& chip_;
    std::vector<ResourceHandle> permanent_;
    const OzuPinHandle delayedLineValidPin_ = addPermanentPin(delayedLineValidPin);
    const OzuPinHandle lineValidPin_ = addPermanentPin(lineValidPin);
    const OzuPinHandle lineWindowPin_ = addPermanentPin(lineWindowPin);
    const OzuPinHandle clockPin_ = addPermanentPin(ozuClockPin);
    const OzuPinHandle enableAPin_ = addPermanentPin(enableAPin);
    const OzuCounterHandle pixelCounter_ = addPermanent(chip_.createCounter());
    const OzuIntTrigHandle lineValid_ = addPermanent(chip_.createIntTrig());
    const OzuCounterHandle frameCounter_ = chip_.createCounter();

    ResourceSet resources_;
    ResourceSet frameCounterSet_; // apart from the others, because it may have to be reserved later
    // For line-scan cameras, whether the height of the images varies. For area-scan cameras, whether the window begins
    // with lines that the frame counter always skips.
    bool setupFlag_ = false;
    bool armsFrameCounter_ = true;
    bool reservesFrameCounterAtArm_ = false;

private:
    void programLineWindow(const Rect& window, Status& status);
};

void OzuBasedROI::configure(const Rect& window, Status& status)
{
    if (status.failed()) return;
    runRegardless(status, [&](Status& own) {
        for (const ResourceHandle& resource : permanent_) resources_.add(resource);
        frameCounterSet_.add(frameCounter_);
        programLineWindow(window, own);
        programTiming(window, own);
        resources_.allocate(own);
        frameCounterSet_.allocate(own);
    });
    if (status.failed()) unconfigure(status);
}

void OzuBasedROI::programLineWindow(const Rect& window, Status& status)
{
    const bool highTrue = isSet(IMG_ATTR_HIGH_TRUE_LVAL_SECOND_GEN, status);
    const bool delayed = isSet(IMG_ATTR_DELAYED_LVAL_INTERNAL, status);
    const bool onEnableA = isSet(IMG_ATTR_LVAL_ON_ENABLEA_INTERNAL, status);
    lineValid_->setSource(delayed ? delayedLineValidPin_ : onEnableA ? enableAPin_ : lineValidPin_);
    lineValid_->setControlWord(controlWordFor(highTrue));
    pixelCounter_->setConfiguration({.loadA = window.left + 2, .loadB = window.width});
    pixelCounter_->setOutputPin(lineWindowPin_);
    pixelCounter_->setGate(lineValid_, status);
    pixelCounter_->setSource(clockPin_, status);
}

void OzuBasedROI::commit(Status& status)
{
    if (status.failed()) return;
    resources_.reserve(status);
    if (!reservesFrameCounterAtArm_) frameCounterSet_.reserve(status);
    if (status.failed()) uncommit(status);
}

void OzuBasedROI::arm(Status& status)
{
    if (status.failed()) return;
    if (reservesFrameCounterAtArm_) { // to reset its count
        frameCounterSet_.release(status);
        frameCounterSet_.reserve(status);
    }
    pixelCounter_->arm(status);
    if (armsFrameCounter_) frameCounter_->arm(status);
}

void OzuBasedROI::uncommit(Status& status)
{
    frameCounterSet_.release(status);
    resources_.release(status);
}

void OzuBasedROI::unconfigure(Status& status)
{
    frameCounterSet_.clear(status);
    resources_.clear(status);
    disconnectResources();
}

void OzuBasedROI::disconnectResources()
{
    frameCounter_->reset();
    pixelCounter_->reset();
    lineValid_->setSource(nullptr);
}

// The counters can't count less than 2 pixels or lines. Also, the frame counter can't skip fewer lines than
// getMinimumTop(). So a window that begins above this line is extended to the top of the image.
Rect OzuBasedROI::coerce(const Rect& window) const
{
    constexpr u32 leastCount = 2;
    const u32 width = std::max(window.width, leastCount);
    if (unit_.attributeOrZero<Bool32>(IMG_ATTR_LINESCAN_HOLD_VROI_HIGH))
        return Rect(window.left, width, window.top, window.height);
    const u32 minimumTop = getMinimumTop();
    if (window.top >= minimumTop) return Rect(window.left, width, window.top, std::max(window.height, leastCount));
    return Rect(window.left, width, 0, std::max(window.top + window.height, minimumTop + leastCount));
}

// For line-scan cameras, the frame counter counts the lines of an image. If the height is variable (IMG_ATTR_VHA_MODE),
// the image ends earlier when the trigger signal ends.
class OzuBasedROILinescan final : public OzuBasedROI {
public:
    explicit OzuBasedROILinescan(GrabixAcqUnitSecondGen& unit) : OzuBasedROI(unit) {}

    void commit(Status& status) override
    {
        reservesFrameCounterAtArm_ = isSet(IMG_ATTR_LINESCAN_HOLD_VROI_HIGH, status);
        OzuBasedROI::commit(status);
    }

    void fillAcquisitionSetup(AcquisitionSetupRecord& setup, Status& status) override
    {
        OzuBasedROI::fillAcquisitionSetup(setup, status);
        setup.frameCounter = frameCounter_->getValue();
    }

private:
    void programTiming(const Rect& window, Status& status) override;
    void disconnectResources() override;
    u32 countLines(u32 height, bool variableHeight, Status& status) const;
    OzuIntTrigHandle addStopTrigger(Status& status);

    const OzuPinHandle frameWindowPin_ = addPermanentPin(frameWindowPin);
    const OzuPinHandle gatePin_ = addPermanentPin(acquisitionGatePin);
    const OzuIntTrigHandle lineCount_ = addPermanent(chip_.createIntTrig());
    const OzuIntTrigHandle gate_ = addPermanent(chip_.createIntTrig());
};

void OzuBasedROILinescan::programTiming(const Rect& window, Status& status)
{
    const bool variableHeight = isSet(IMG_ATTR_VHA_MODE, status);
    setupFlag_ = variableHeight;
    armsFrameCounter_ = !variableHeight; // if the height is variable, gate_ arms the counter
    gate_->setSource(gatePin_);
    lineCount_->setSource(pixelCounter_);

    OzuCounterConfiguration configuration{.sourcePolarity = 0, .word5 = 1, .loadA = 1, .word10 = 1};
    configuration.loadB = countLines(window.height, variableHeight, status);
    if (variableHeight) {
        configuration.word6 = 0;
        configuration.mode = ozuOnce;
        configuration.word13 = 1;
        configuration.word14 = 3;
        frameCounter_->setGate(addStopTrigger(status), status);
        frameCounter_->setArmTrigger(gate_);
    } else {
        configuration.word3 = 1;
        configuration.word11 = 0;
        configuration.word12 = 2;
        frameCounter_->setGate(lineValid_, status);
        frameCounter_->setAuxTrigger(gate_);
    }
    frameCounter_->setConfiguration(configuration);
    frameCounter_->setOutputPin(frameWindowPin_);
    frameCounter_->setSource(lineCount_, status);
}

u32 OzuBasedROILinescan::countLines(u32 height, bool variableHeight, Status& status) const
{
    const u32 uncounted = variableHeight ? 4 : 0;
    if (height <= uncounted) {
        status.fail(variableHeight ? GRABIX_ERROR_VHA_NOT_ALLOWED : GRABIX_ERROR_ROI_TOO_LARGE);
        return 0;
    }
    const u32 lines = height - uncounted;
    // With this attribute, the window stays open for as many complete images as the counter can count.
    return isSet(IMG_ATTR_LINESCAN_HOLD_VROI_HIGH, status) ? 0xFFFFFFFF / lines * lines : lines;
}

OzuIntTrigHandle OzuBasedROILinescan::addStopTrigger(Status& status)
{
    const TriggerSettings* const trigger = unit_.triggers()->getByAction(TriggerAction::buffer);
    if (!trigger) {
        status.fail(GRABIX_ERROR_VHA_NOT_ALLOWED);
        return nullptr;
    }
    const ResourceHandle line = trigger->lineKind == externalLine ? ResourceHandle(chip_.createExtTrig(trigger->line))
                                                                  : chip_.createSynlinkLine(trigger->line);
    return resources_.add(chip_.createIntTrig(resources_.add(line), controlWordFor(trigger->high)));
}

void OzuBasedROILinescan::disconnectResources()
{
    lineCount_->setSource(nullptr);
    gate_->setSource(nullptr);
    OzuBasedROI::disconnectResources();
}

// For area-scan cameras, the frame counter starts with each frame. It skips the lines above the window, and then counts
// those of the window.
class OzuBasedROIAreascan final : public OzuBasedROI {
public:
    explicit OzuBasedROIAreascan(GrabixAcqUnitSecondGen& unit) : OzuBasedROI(unit) {}

private:
    void programTiming(const Rect& window, Status& status) override;

    const OzuPinHandle delayedFrameValidPin_ = addPermanentPin(delayedFrameValidPin);
    const OzuPinHandle frameValidPin_ = addPermanentPin(frameValidPin);
    const OzuPinHandle frameWindowPin_ = addPermanentPin(frameWindowPin);
};

void OzuBasedROIAreascan::programTiming(const Rect& window, Status& status)
{
    ResourceHandle frameValid = frameValidPin_;
    if (isSet(IMG_ATTR_DELAYED_FVAL_INTERNAL, status))
        frameValid = resources_.add(chip_.createIntTrig(delayedFrameValidPin_));
    const bool countsLineWindows = isSet(IMG_ATTR_VROI_COUNTS_HROIS, status);
    const OzuIntTrigHandle lines =
        countsLineWindows ? resources_.add(chip_.createIntTrig(pixelCounter_, ozuInverted)) : lineValid_;

    // The frame counter always skips at least `minimumTop` lines. If the window begins with one of them, the flag makes
    // the board acquire the skipped lines too.
    const u32 minimumTop = getMinimumTop();
    setupFlag_ = window.top < minimumTop;
    const bool startsOneLineLate = countsLineWindows || isSet(IMG_ATTR_SYNCHRONIZE_ENABLES, status);
    frameCounter_->setConfiguration({
        .gatePolarity = isSet(IMG_ATTR_HIGH_TRUE_FVAL_SECOND_GEN, status),
        .loadA = std::max(window.top, minimumTop) - startsOneLineLate,
        .loadB = setupFlag_ ? window.height - minimumTop : window.height,
        .word10 = countsLineWindows,
    });
    frameCounter_->setOutputPin(frameWindowPin_);
    frameCounter_->setGate(frameValid, status);
    frameCounter_->setSource(lines, status);
}

} // namespace

std::unique_ptr<ROI> makeOzuBasedROI(GrabixAcqUnitSecondGen& unit, Status& status)
{
    const Bool32 linescan = unit.getAttributeBool32(IMG_ATTR_LINESCAN, status);
    if (status.failed()) return nullptr;
    if (linescan) return std::make_unique<OzuBasedROILinescan>(unit);
    return std::make_unique<OzuBasedROIAreascan>(unit);
}
