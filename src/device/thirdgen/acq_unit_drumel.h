// The unit of the frame grabbers built on the bus chip `Drumel`: it drives the camera's control lines.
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
