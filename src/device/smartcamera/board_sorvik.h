#pragma once

#include "device/thirdgen/board_third_gen.h"

struct Sensor;

class GrabixBoardSorvik final : public GrabixBoardThirdGen {
public:
    // Fails with GRABIX_ERROR_UNKNOWN_DEVICE_TYPE if the type of the sensor is unknown.
    GrabixBoardSorvik(const BoardModel& model, KernelDevice device, const BoardInfo& info, Status& status);

    bool hasEncoderSupport() override { return true; }

private:
    std::shared_ptr<GrabixAcqUnit> createAcqUnit(u32 index, Status& status) override;

    const Sensor* const sensor_;
};
