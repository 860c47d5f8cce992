// The unit of a smart camera. It acquires images from the built-in sensor, and controls a light.
#pragma once

#include "device/smartcamera/smart_camera.h"
#include "device/thirdgen/acq_unit_third_gen.h"

class GrabixAcqUnitSorvik final : public GrabixAcqUnitThirdGen, public SmartCamera {
public:
    GrabixAcqUnitSorvik(GrabixBoard& board, u32 channel, const Sensor& sensor, Status& status);

    const Sensor& sensor() const override { return sensor_; }
    void writeSensorSettings(const SorvikSensorSettings& settings, Status& status) override;

    const LightHeadConfiguration& lightHead() const override { return head_; }
    void loadLightingLimits(const LightHeadConfiguration& limits, Status& status) override;
    void loadLightingLimits(const GrabixLightHeadConfiguration& record, Status& status) override;
    void loadLightHeadFile(const std::string& name, Status& status) override;
    Light activeLight() const override { return light_; }

    std::function<void()> rememberSettings() override;

private:
    void open(Status& status) override;
    void configure(Status& status) override;
    std::unique_ptr<AcquisitionTrigger> createAcquisitionTrigger() override;
    void programFrontEnd(FrontEndBlock& frontEnd, Status& status) override;
    GateSource getGateSource(Status&) override { return {0, 2}; } // doesn't wait for a signal
    bool allowsCombinedTriggerActions() const override { return true; }

    LightHeadConfiguration makeDefaultConfiguration() const;
    void install(const std::optional<LightHeadConfiguration>& head, Status& status);

    const Sensor& sensor_;
    LightHeadConfiguration head_;
    Light light_;
};
