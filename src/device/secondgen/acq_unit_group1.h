// The base class for units of the group1 models, which have the timing chip. The chip cuts the region of interest out
// of the image, and runs the pattern generator.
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
    // Whether a pattern continues when its setup is dropped (IMG_ATTR_CONTINUOUS_PG, only on analog boards). It then
    // ends with the next setup, or when the unit goes down to Open.
    bool keepsPatternRunning() const;

    std::optional<PGLineListSecondGen> lines_; // empty while the unit is closed
};
