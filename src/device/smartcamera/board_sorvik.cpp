#include "device/smartcamera/board_sorvik.h"

#include "device/smartcamera/acq_unit_sorvik.h"

GrabixBoardSorvik::GrabixBoardSorvik(const BoardModel& model, KernelDevice device, const BoardInfo& info,
                                     Status& status)
    : GrabixBoardThirdGen(model, std::move(device), info, status), sensor_(findSensor(info.sensorType))
{
    if (!sensor_) status.fail(GRABIX_ERROR_UNKNOWN_DEVICE_TYPE);
}

std::shared_ptr<GrabixAcqUnit> GrabixBoardSorvik::createAcqUnit(u32 index, Status& status)
{
    return std::make_shared<GrabixAcqUnitSorvik>(*this, index, *sensor_, status);
}
