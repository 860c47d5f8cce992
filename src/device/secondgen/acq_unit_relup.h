// The unit of `Relup`, an analog monochrome board without the timing chip and without onboard memory.
#pragma once

#include "device/chips/pixel_clock_pll.h"
#include "device/chips/relup_front_end.h"
#include "device/secondgen/with_lookup_tables.h"

class GrabixAcqUnitRelup final : public WithLookupTables<GrabixAcqUnitSecondGen>, public RelupFrontEnd {
public:
    GrabixAcqUnitRelup(GrabixBoardSecondGen& board, u32 channel, Status& status);

private:
    void commit(Status& status) override;
    std::unique_ptr<ROI> createROI(Status& status) override;
    void fillAcquisitionSetup(AcquisitionSetupRecord& setup, Status& status) override;
    void programFrontEnd(FrontEndBlock& frontEnd, Status& status) override;
    void programLevels(Status& status);

    void setGainCode(u32 code, Status& status) override;
    void setReferenceRange(u32 white, u32 black, Status& status) override;
    void setReferenceLevels(const ReferenceLevels& levels, Status& status) override;

    const MicrolinearData pll_{*this, board().info()};
    RelupCalibration calibration_;
};
