// Adds lookup tables to a unit class. This is a template, because the units with lookup tables have different base
// classes.
#pragma once

#include "device/chips/lookup_tables.h"
#include "device/secondgen/acq_unit_second_gen.h"
#include "runtime/steps.h"

template <class Unit>
class WithLookupTables : public Unit, public LookupTables {
public:
    WithLookupTables(GrabixBoardSecondGen& board, u32 channel, Status& status)
        : Unit(board, channel, status), LookupTables(static_cast<const AttributeOwner&>(*this))
    {
    }

protected:
    void initializeCamera(Status& status) override
    {
        runSteps(status,
                 {
                     {[&](Status& s) { Unit::initializeCamera(s); }, [&](Status& s) { Unit::uninitializeCamera(s); }},
                     {[&](Status& s) { makeUserTables(s); }},
                 });
    }

    void uninitializeCamera(Status& status) override
    {
        dropUserTables();
        Unit::uninitializeCamera(status);
    }

    void programFrontEnd(FrontEndBlock& frontEnd, Status& status) override
    {
        Unit::programFrontEnd(frontEnd, status);
        if (status.ok()) frontEnd.lookupTable = getLutBlock(status).reference();
    }

    virtual const MemoryBlock& getLutBlock(Status& status) { return lutImage(status); }
};
