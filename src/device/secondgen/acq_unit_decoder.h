// The color boards, whose video passes through a decoder.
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
    // The last step of a commit, with what the decoder's settings say of it.
    virtual void programColorPath(ColorPathRecord path, Status& status) = 0;

    SamsungDecoderData decoder_;
};

class GrabixAcqUnitTavik final : public GrabixAcqUnitSamsungAnalog {
public:
    using GrabixAcqUnitSamsungAnalog::GrabixAcqUnitSamsungAnalog;

private:
    void programColorPath(ColorPathRecord path, Status& status) override;
};

// It has lookup tables, which can also turn colors into hue, saturation and lightness.
class GrabixAcqUnitGorup final : public WithLookupTables<GrabixAcqUnitSamsungAnalog> {
public:
    using WithLookupTables::WithLookupTables;

private:
    void programColorPath(ColorPathRecord path, Status& status) override;
    const MemoryBlock& getLutBlock(Status& status) override;

    MemoryBlock tables_{sizeof(ColorTables)};
    std::optional<u32> tablesMadeOf_; // the number of the LUT image; 0 for hue, saturation and lightness
};
