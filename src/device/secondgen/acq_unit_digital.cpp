#include "device/secondgen/acq_unit_digital.h"

#include "device/secondgen/encoder_second_gen.h"
#include "device/unit/record_filler.h"
#include "grabix/attributes.h"

void GrabixAcqUnitGroup1Digital::commit(Status& status)
{
    runSteps(status, {
                         {[&](Status& s) { lines().program(s); }, [&](Status& s) { lines().stopAndIdleLines(s); }},
                         {[&](Status& s) { GrabixAcqUnit::commit(s); }, [&](Status& s) { GrabixAcqUnit::uncommit(s); }},
                         {[&](Status& s) { programAcquisitionWindow(s); }},
                     });
}

void GrabixAcqUnitGroup1Digital::programFrontEnd(FrontEndBlock& frontEnd, Status& status)
{
    RecordFiller attributes(*this, status);
    attributes.truth(frontEnd.lineValidOnEnableA, IMG_ATTR_LVAL_ON_ENABLEA_INTERNAL);
    attributes.number(frontEnd.frameValidEnable, IMG_ATTR_FVAL_ENABLE_INTERNAL);
    attributes.number(frontEnd.writeEnableMode, IMG_ATTR_WRITE_ENABLE_MODE);
    attributes.truth(frontEnd.syncEnables, IMG_ATTR_SYNC_ENABLES);
    attributes.truth(frontEnd.differential.masterClock, IMG_ATTR_MCLK_DIFFERENTIAL);
    attributes.truth(frontEnd.differential.pixelClock, IMG_ATTR_PCLK_DIFFERENTIAL);
    attributes.truth(frontEnd.differential.enablesAB, IMG_ATTR_ENABLE_AB_DIFFERENTIAL);
    attributes.truth(frontEnd.differential.enablesCD, IMG_ATTR_ENABLE_CD_DIFFERENTIAL);
    attributes.truth(frontEnd.differential.data, IMG_ATTR_DATA_DIFFERENTIAL);
    frontEnd.enablePolarities = 0xF ^ attributes.bits({IMG_ATTR_HIGH_TRUE_ENABLEA, IMG_ATTR_HIGH_TRUE_ENABLEB,
                                                       IMG_ATTR_HIGH_TRUE_ENABLEC, IMG_ATTR_HIGH_TRUE_ENABLED});
    attributes.opposite(frontEnd.pixelClockLow, IMG_ATTR_HIGH_TRUE_PCLK);
    attributes.truth(frontEnd.detectPixelClock, IMG_ATTR_PCLK_DETECT);
}

void GrabixAcqUnitHesk::fillAcquisitionSetup(AcquisitionSetupRecord& setup, Status& status)
{
    GrabixAcqUnitGroup1::fillAcquisitionSetup(setup, status);
    setup.hasTapMux = 1;
    setup.tapMux = !!getAttributeBool32(IMG_ATTR_TAP_MUX, status);
}

void GrabixAcqUnitCameraLink::commit(Status& status)
{
    CameraLinkBlock link;
    RecordFiller attributes(*this, status);
    attributes.number(link.dataConfiguration, IMG_ATTR_CL_DATA_CONFIGURATION);
    link.timeMultiplex = attributes.bits({IMG_ATTR_CL_TIME_MULTIPLEX, IMG_ATTR_CL_IGNORE_DVAL}) != 0;
    link.mediumConfiguration = attributes.bits({IMG_ATTR_CL_MEDIUM_CONFIGURATION, IMG_ATTR_CL_IGNORE_DVAL}) != 0;
    attributes.opposite(link.dataValidLow, IMG_ATTR_CL_DVAL_HIGH_TRUE_SECOND_GEN);
    link.enablesLow = attributes.bits({IMG_ATTR_HIGH_TRUE_ENABLEA, IMG_ATTR_HIGH_TRUE_ENABLEB}) == 0;
    kernelProgramCameraLinkFrontEnd(device(), &link, status);
    GrabixAcqUnitGroup1Digital::commit(status);
}

void GrabixAcqUnitKimro::open(Status& status)
{
    const auto addScaler = [&](Status& s) {
        board().encoder().setEncoderScaler(makeEncoderScalerOzuBased(board().chip(), getChannel()), s);
    };
    runSteps(status, {
                         {[&](Status& s) { GrabixAcqUnitGroup1::open(s); }, [&](Status& s) { close(s); }},
                         {addScaler},
                     });
}

// Removes the encoder's divider last, because the unit's drives and pulses may still use it.
void GrabixAcqUnitKimro::close(Status& status)
{
    GrabixAcqUnitGroup1::close(status);
    board().encoder().removeEncoderScaler(getChannel());
}

void GrabixAcqUnitKimro::programFrontEnd(FrontEndBlock& frontEnd, Status& status)
{
    GrabixAcqUnitGroup1Digital::programFrontEnd(frontEnd, status);
    frontEnd.lookupTable = fillThresholds(status).reference();
}

const MemoryBlock& GrabixAcqUnitKimro::fillThresholds(Status& status)
{
    ThresholdBlock block;
    const u32 type = getAttributeU32(IMG_ATTR_LUT, status);
    block.mode = (type != normalTable ? block.binary : 0) | (type == inverseBinaryTable ? block.inverse : 0);
    RecordFiller attributes(*this, status);
    attributes.number(block.low, IMG_ATTR_BIN_THRESHOLD_LOW);
    attributes.number(block.high, IMG_ATTR_BIN_THRESHOLD_HIGH);
    const u32 bits = getAttributeU32(IMG_ATTR_BITS_PER_COMPONENT, status);
    block.depth = (bits == 10) | (bits == 12) << 1 | (bits == 14) << 2 | (bits == 16) << 3;
    *static_cast<ThresholdBlock*>(thresholds_.data()) = block;
    return thresholds_;
}
