#include "device/thirdgen/acq_unit_drumel.h"

#include "grabix/attributes.h"
#include "runtime/steps.h"

GrabixAcqUnitDrumelBased::GrabixAcqUnitDrumelBased(GrabixBoard& board, u32 channel, Status& status)
    : GrabixAcqUnitThirdGen(board, channel, status), lines_(*this)
{
}

void GrabixAcqUnitDrumelBased::initializeCamera(Status& status)
{
    runSteps(status, {
                         {[this](Status& s) { GrabixAcqUnitThirdGen::initializeCamera(s); },
                          [this](Status& s) { uninitializeCamera(s); }},
                         {[this](Status& s) { lines_.initialize(s); }},
                     });
}

void GrabixAcqUnitDrumelBased::configure(Status& status)
{
    if (board().enforcesMemoryLimit()) return status.fail(GRABIX_ERROR_MEMORY_LIMIT_UPDATE_DEVICE);
    GrabixAcqUnitThirdGen::configure(status);
}

void GrabixAcqUnitDrumelBased::commit(Status& status)
{
    runSteps(status,
             {
                 {[this](Status& s) { GrabixAcqUnit::commit(s); }, [this](Status& s) { GrabixAcqUnit::uncommit(s); }},
                 {[this](Status& s) { lines_.program(s); }},
             });
}

void GrabixAcqUnitDrumelBased::uncommit(Status& status)
{
    lines_.unprogram(status);
    GrabixAcqUnit::uncommit(status);
}

void GrabixAcqUnitDrumelBased::close(Status& status)
{
    lines_.shutdown(status);
    GrabixAcqUnitThirdGen::close(status);
}

GrabixAcqUnitThirdGen::GateSource GrabixAcqUnitDrumelBased::getGateSource(Status& status)
{
    constexpr GateSource always{0, 2}, patternGenerator{0, 1};
    if (const u32 chosen = getAttributeU32(IMG_ATTR_ASM_GATE_SOURCE, status)) return {1, chosen - 1};
    if (getAttributeBool32(IMG_ATTR_LINESCAN, status)) return always;
    const bool followsPatterns = getAttributeBool32(IMG_ATTR_CAPTURE_FOLLOWS_PG, status) &&
                                 getAttributeU32(IMG_ATTR_PG_MODE, status) != repeatingPattern;
    return followsPatterns ? patternGenerator : always;
}
