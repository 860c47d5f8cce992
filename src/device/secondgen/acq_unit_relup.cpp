#include "device/secondgen/acq_unit_relup.h"

#include <algorithm>

#include "device/chips/calibration_memory.h"
#include "device/secondgen/roi_control_fpga.h"
#include "device/unit/record_filler.h"
#include "grabix/attributes.h"

GrabixAcqUnitRelup::GrabixAcqUnitRelup(GrabixBoardSecondGen& board, u32 channel, Status& status)
    : WithLookupTables(board, channel, status)
{
    if (board.isFirstOpen() && isRelupE(board.info())) repairRelupCalibration(device(), status);
    readCalibration(device(), calibration_, status);
}

void GrabixAcqUnitRelup::commit(Status& status)
{
    runSteps(status, {
                         {[&](Status& s) { GrabixAcqUnit::commit(s); }, [&](Status& s) { GrabixAcqUnit::uncommit(s); }},
                         {[&](Status& s) { pll_.program(device(), s); }},
                         {[&](Status& s) { programLevels(s); }},
                     });
}

std::unique_ptr<ROI> GrabixAcqUnitRelup::createROI(Status&)
{
    return std::make_unique<ControlFPGABasedROI>(device());
}

void GrabixAcqUnitRelup::fillAcquisitionSetup(AcquisitionSetupRecord& setup, Status& status)
{
    GrabixAcqUnitSecondGen::fillAcquisitionSetup(setup, status);
    setup.taps.isRelup = 1;
    setup.canMaskSync = 1;
    setup.masksSync = !!getAttributeBool32(IMG_ATTR_VMASK, status);
}

void GrabixAcqUnitRelup::programFrontEnd(FrontEndBlock& frontEnd, Status& status)
{
    const u32 cameraType = getAttributeU32(IMG_ATTR_CAMERATYPE, status);
    const auto isOneOf = [&](std::initializer_list<u32> types) { return std::ranges::count(types, cameraType) != 0; };
    frontEnd.is60Hz = isOneOf({0, 1, 8, 10, 11, 12, 13});
    frontEnd.isColorVideo = isOneOf({1, 3, 12, 13, 16, 17});

    RecordFiller attributes(*this, status);
    attributes.number(frontEnd.clampStart, IMG_ATTR_CLAMP_START);
    attributes.number(frontEnd.clampStop, IMG_ATTR_CLAMP_STOP);
    attributes.number(frontEnd.pixelClockSource, IMG_ATTR_PCLK_SOURCE);
    attributes.number(frontEnd.lockMode, IMG_ATTR_LOCK_SELECT);
    attributes.number(frontEnd.gain, IMG_ATTR_GAIN);
    attributes.number(frontEnd.inputCSync, IMG_ATTR_INPUT_CSYNC);
    if (!isRelupE(board().info())) {
        attributes.number(frontEnd.whiteCode, IMG_ATTR_WHITE_REF);
        attributes.number(frontEnd.blackCode, IMG_ATTR_BLACK_REF);
        attributes.number(frontEnd.syncDetectLevel, IMG_ATTR_BROOKTREE_SYNC_DETECT_LEVEL);
    }
    attributes.opposite(frontEnd.pixelClockLow, IMG_ATTR_HIGH_TRUE_PCLK);
    attributes.truth(frontEnd.cSyncHigh, IMG_ATTR_CSYNC_HIGH_TRUE);
    WithLookupTables::programFrontEnd(frontEnd, status);
}

// Sends the reference levels of a `RelupE`, which is a later revision of the board. Earlier revisions get them as codes
// in the FrontEndBlock.
void GrabixAcqUnitRelup::programLevels(Status& status)
{
    if (!isRelupE(board().info())) return;
    setReferenceLevels({.white = getAttributeDouble(IMG_ATTR_WHITE_REF_VOLT, status),
                        .black = getAttributeDouble(IMG_ATTR_BLACK_REF_VOLT, status)},
                       status);
}

void GrabixAcqUnitRelup::setGainCode(u32 code, Status& status)
{
    kernelSetRelupGainCode(device(), code, status);
}

void GrabixAcqUnitRelup::setReferenceRange(u32 white, u32 black, Status& status)
{
    kernelSetRelupReferenceRange(device(), white, black, status);
}

void GrabixAcqUnitRelup::setReferenceLevels(const ReferenceLevels& levels, Status& status)
{
    const CalibratedCodes codes = computeReferenceCodes(calibration_, levels, status);
    if (status.failed()) return;
    kernelSetRelupOffsetCode(device(), codes.offset, status);
    setGainCode(codes.gain, status);
    setReferenceRange(codes.references.white, codes.references.black, status);
}
