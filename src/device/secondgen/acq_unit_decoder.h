// The units of `Tavik` and `Gorup`, the analog color boards with a video decoder.
#pragma once

#include "device/chips/video_decoder.h"
#include "device/secondgen/with_lookup_tables.h"

class GrabixAcqUnitSamsungAnalog : public GrabixAcqUnitSecondGen {
public:
    GrabixAcqUnitSamsungAnalog(GrabixBoardSecondGen& board, u32 channel, Status& status);

protected:
    void configure(Status& status) final;
    void commit(Status& status) final;
    std::unique_ptr<ROI> createROI(Status& status) final;
    void fillAcquisitionSetup(AcquisitionSetupRecord& setup, Status& status) final;

private:
    // The last step of a commit. `path` already has the values that follow from the settings of the decoder.
    virtual void programColorPath(ColorPathRecord path, Status& status) = 0;

    SamsungDecoderData decoder_;
};

class GrabixAcqUnitTavik final : public GrabixAcqUnitSamsungAnalog {
public:
    using GrabixAcqUnitSamsungAnalog::GrabixAcqUnitSamsungAnalog;

private:
    void programColorPath(ColorPathRecord path, Status& status) override;
};

// `Gorup` also has lookup tables. They can convert the colors to hue, saturation and lightness (HSL).
class GrabixAcqUnitGorup final : public WithLookupTables<GrabixAcqUnitSamsungAnalog> {
public:
    using WithLookupTables::WithLookupTables;

private:
    void programColorPath(ColorPathRecord path, Status& status) override;
    const MemoryBlock& getLutBlock(Status& status) override;

    MemoryBlock tables_{sizeof(ColorTables)};
    std::optional<u32> tablesSource_; // lutImage().reference() of the tables, or 0 for HSL
};
