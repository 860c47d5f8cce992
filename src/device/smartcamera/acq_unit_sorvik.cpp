#include "device/smartcamera/acq_unit_sorvik.h"

#include "device/smartcamera/acquisition_trigger_sorvik.h"
#include "device/smartcamera/light_head_file.h"
#include "device/smartcamera/light_head_record.h"
#include "grabix/attributes.h"
#include "runtime/steps.h"

GrabixAcqUnitSorvik::GrabixAcqUnitSorvik(GrabixBoard& board, u32 channel, const Sensor& sensor, Status& status)
    : GrabixAcqUnitThirdGen(board, channel, status), sensor_(sensor)
{
}

void GrabixAcqUnitSorvik::open(Status& status)
{
    runSteps(status, {
                         {[&](Status& s) { GrabixAcqUnitThirdGen::open(s); }, [&](Status& s) { close(s); }},
                         {[&](Status&) { head_ = makeDefaultConfiguration(); }},
                     });
}

void GrabixAcqUnitSorvik::configure(Status& status)
{
    runSteps(status, {
                         {[&](Status& s) { GrabixAcqUnitThirdGen::configure(s); }, [&](Status& s) { unconfigure(s); }},
                         {[&](Status& s) { head_.check(getAttributeDouble(IMG_ATTR_LIGHTING_MIN_CURRENT, s), s); }},
                     });
}

std::unique_ptr<AcquisitionTrigger> GrabixAcqUnitSorvik::createAcquisitionTrigger()
{
    return std::make_unique<AcquisitionTriggerSorvik>(*this);
}

void GrabixAcqUnitSorvik::programFrontEnd(FrontEndBlock& frontEnd, Status& status)
{
    GrabixAcqUnitThirdGen::programFrontEnd(frontEnd, status);
    if (status.failed()) return;
    const auto number = [&](u32 id) { return getAttributeU32(id, status); };
    const double exposure = getAttributeDouble(IMG_ATTR_SENSOR_EXPOSURE, status);
    const double rampUp = getAttributeDouble(IMG_ATTR_LIGHTING_RAMPUP_DELAY, status);
    frontEnd.sensor = {
        .flags = SorvikSensorSettings::hasAll,
        .partialScan = number(IMG_ATTR_SENSOR_PARTIAL_SCAN),
        .gain = number(IMG_ATTR_SENSOR_GAIN),
        .brightness = number(IMG_ATTR_SENSOR_BRIGHTNESS),
        .binning = number(IMG_ATTR_SENSOR_BINNING),
        .exposureSteps = sensor_.countSteps(exposure - sensor_.exposureOffset),
        .lightingMode = number(IMG_ATTR_LIGHTING_MODE),
        .lightingCode = getLightingCode(*this, status),
        .rampUpSteps = sensor_.countSteps(rampUp),
        .externalStrobe5V = number(IMG_ATTR_LIGHTING_EXT_STROBE_5V_TTL),
        .externalStrobe24V = number(IMG_ATTR_LIGHTING_EXT_STROBE_24V),
        .framePeriod = sorvikFramePeriodTicks(*this, status),
        .lightMilliseconds = toU32(exposure + rampUp - sensor_.exposureOffset),
    };
    light_ = {.readoutMode = getReadoutModeIndex(*this),
              .rampUp = rampUp,
              .frameRate = getAttributeDouble(IMG_ATTR_FRAME_RATE_INTERNAL, status),
              .code = frontEnd.sensor.lightingCode};
}

void GrabixAcqUnitSorvik::writeSensorSettings(const SorvikSensorSettings& settings, Status& status)
{
    kernelWriteSensorSettings(device(), &settings, status);
    if (status.ok() && settings.flags & SorvikSensorSettings::hasLightingCode) light_.code = settings.lightingCode;
}

std::function<void()> GrabixAcqUnitSorvik::rememberSettings()
{
    return [this, others = GrabixAcqUnit::rememberSettings(), head = head_] {
        others();
        head_ = head;
    };
}

// ---- The light head -----------------------------------------------------------------------------------------------

// An unknown light head only gets the lowest current of the controller.
LightHeadConfiguration GrabixAcqUnitSorvik::makeDefaultConfiguration() const
{
    const double least = attributeOrZero<double>(IMG_ATTR_LIGHTING_MIN_CURRENT);
    return {.maxCurrentContinuous = least, .curve = {{.duration = 0, .current = least}}};
}

// `head` is empty if the data of the light head couldn't be decoded.
void GrabixAcqUnitSorvik::install(const std::optional<LightHeadConfiguration>& head, Status& status)
{
    if (status.failed()) return;
    if (isAcquiring()) return status.fail(GRABIX_ERROR_ACQUISITION_IN_PROGRESS);
    if (executionState() > ExecutionState::CameraInitialized)
        changeExecutionState(ExecutionState::CameraInitialized, status);
    if (!head || !head->isFinite()) status.fail(GRABIX_ERROR_LIGHT_HEAD_CORRUPT);
    // Copies first, so that head_ stays unchanged if there isn't enough memory.
    if (status.ok()) head_ = LightHeadConfiguration(*head);
}

void GrabixAcqUnitSorvik::loadLightingLimits(const LightHeadConfiguration& limits, Status& status)
{
    install(limits, status);
}

void GrabixAcqUnitSorvik::loadLightingLimits(const GrabixLightHeadConfiguration& record, Status& status)
{
    install(decodeLightHead(record), status);
}

void GrabixAcqUnitSorvik::loadLightHeadFile(const std::string& name, Status& status)
{
    if (status.failed()) return;
    if (name.empty()) {
        // Keep limits that the user has set without a light head.
        if (!head_.lightHeadName.empty()) install(makeDefaultConfiguration(), status);
        return;
    }
    const auto record = findLightHead(board().getAttributeString(IMG_ATTR_INTERFACE_NAME, status), name);
    if (!record) return status.fail(GRABIX_ERROR_LIGHT_HEAD_NOT_FOUND);
    loadLightingLimits(*record, status);
}
