// What the units with the timing chip share, analog or digital: its region engines, and the pattern generator's lines.
#pragma once

#include <optional>

#include "device/secondgen/acq_unit_second_gen.h"
#include "device/secondgen/pattern_lines_second_gen.h"

class GrabixAcqUnitGroup1 : public GrabixAcqUnitSecondGen {
protected:
    using GrabixAcqUnitSecondGen::GrabixAcqUnitSecondGen;

    void open(Status& status) override;
    void initializeCamera(Status& status) override;
    void configure(Status& status) final;
    void uncommit(Status& status) final;
    void unconfigure(Status& status) final;
    void uninitializeCamera(Status& status) override;
    void close(Status& status) override;
    std::unique_ptr<ROI> createROI(Status& status) final;
    void fillAcquisitionSetup(AcquisitionSetupRecord& setup, Status& status) override;

    PGLineListSecondGen& lines() { return *lines_; }

private:
    // Only analog units can: the pattern then runs from the first commit until the camera is uninitialized.
    bool keepsPatternRunning() const;

    std::optional<PGLineListSecondGen> lines_; // none while closed
};
