// The unit of the third-generation frame grabbers, which have the bus chip `Drumel`. It adds the pattern generator,
// which drives the control lines of the camera.
#pragma once

#include "device/thirdgen/acq_unit_third_gen.h"
#include "device/thirdgen/pattern_lines_third_gen.h"

class GrabixAcqUnitDrumelBased final : public GrabixAcqUnitThirdGen {
public:
    GrabixAcqUnitDrumelBased(GrabixBoard& board, u32 channel, Status& status);

private:
    void initializeCamera(Status& status) override;
    void configure(Status& status) override;
    void commit(Status& status) override;
    void uncommit(Status& status) override;
    void close(Status& status) override;
    GateSource getGateSource(Status& status) override;

    PGLineListThirdGen lines_;
};
