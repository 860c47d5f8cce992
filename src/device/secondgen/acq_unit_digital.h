// The units of the second-generation boards for digital cameras: `Jalvo` and `Hesk` for parallel cameras, `Mivra` and
// `Kimro` for Camera Link.
#pragma once

#include "device/secondgen/acq_unit_group1.h"
#include "device/secondgen/with_lookup_tables.h"

class GrabixAcqUnitGroup1Digital : public GrabixAcqUnitGroup1 {
public:
    GrabixAcqUnitGroup1Digital(GrabixBoardSecondGen& board, u32 channel, Status& status)
        : GrabixAcqUnitGroup1(board, channel, status)
    {
    }

protected:
    void commit(Status& status) override;
    void programFrontEnd(FrontEndBlock& frontEnd, Status& status) override;
};

using GrabixAcqUnitJalvo = WithLookupTables<GrabixAcqUnitGroup1Digital>;

class GrabixAcqUnitHesk final : public WithLookupTables<GrabixAcqUnitGroup1Digital> {
public:
    using WithLookupTables::WithLookupTables;

private:
    void fillAcquisitionSetup(AcquisitionSetupRecord& setup, Status& status) override;
};

class GrabixAcqUnitCameraLink : public GrabixAcqUnitGroup1Digital {
public:
    using GrabixAcqUnitGroup1Digital::GrabixAcqUnitGroup1Digital;

protected:
    void commit(Status& status) final;
};

using GrabixAcqUnitMivra = WithLookupTables<GrabixAcqUnitCameraLink>;

// `Kimro` has an encoder input, and two thresholds instead of lookup tables.
class GrabixAcqUnitKimro final : public GrabixAcqUnitCameraLink {
public:
    using GrabixAcqUnitCameraLink::GrabixAcqUnitCameraLink;

private:
    void open(Status& status) override;
    void close(Status& status) override;
    void programFrontEnd(FrontEndBlock& frontEnd, Status& status) override;
    const MemoryBlock& fillThresholds(Status& status);

    const MemoryBlock thresholds_{sizeof(ThresholdBlock)};
};
