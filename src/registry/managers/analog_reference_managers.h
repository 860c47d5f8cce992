// The voltages that the analog boards take for black and for white. A `Relup` unit shows them as codes and as volts.
// Earlier boards are set by the codes, and the volts follow from them; a `RelupE` is set by the volts, and keeps codes
// without using them. While the configuration is in force a change reaches the hardware at once, or is taken back.
#pragma once

#include "registry/managers/unit_manager.h"

// ---- Codes of a Relup's front end ---------------------------------------------------------------------------------

class FrontEndCodeRelup : public UnitManager<u32> {
public:
    u32 getValue(GrabixAcqUnit&, bool, Status&) const { return code_; }
    void setValue(GrabixAcqUnit& unit, const u32& code, bool running, Status& status);
    void prepareForAcquisition(GrabixAcqUnit& unit, Status& status) const;

protected:
    enum class Kind { gain, white, black };
    FrontEndCodeRelup(Kind kind, u32 code) : kind_(kind), code_(code) {}

private:
    Kind kind_;
    u32 code_;
};

struct GainRelup : FrontEndCodeRelup {
    explicit GainRelup(u32 code) : FrontEndCodeRelup(Kind::gain, code) {}
};
struct WhiteReferenceBTRelup : FrontEndCodeRelup {
    explicit WhiteReferenceBTRelup(u32 code) : FrontEndCodeRelup(Kind::white, code) {}
};
struct BlackReferenceBTRelup : FrontEndCodeRelup {
    explicit BlackReferenceBTRelup(u32 code) : FrontEndCodeRelup(Kind::black, code) {}
};

// The voltages that the gain code stands for. 0 for a code that stands for none.
struct GainVoltageRelup : ManagerDefaults<double> {
    double getValue(AttributeOwner& owner, bool, Status& status) const;
};

// ---- Levels in volts ----------------------------------------------------------------------------------------------

class ReferenceVoltageRelup : public UnitManager<double> {
public:
    double getValue(GrabixAcqUnit& unit, bool, Status& status) const;
    void setValue(GrabixAcqUnit& unit, const double& volts, bool running, Status& status);
    void prepareForAcquisition(GrabixAcqUnit& unit, Status& status) const;

protected:
    enum class Kind { black, white };
    ReferenceVoltageRelup(Kind kind, double volts) : kind_(kind), volts_(volts) {}

private:
    Kind kind_;
    double volts_; // of a RelupE
};

struct BlackRefVoltageRelup : ReferenceVoltageRelup {
    explicit BlackRefVoltageRelup(double volts) : ReferenceVoltageRelup(Kind::black, volts) {}
};
struct WhiteRefVoltageRelup : ReferenceVoltageRelup {
    explicit WhiteRefVoltageRelup(double volts) : ReferenceVoltageRelup(Kind::white, volts) {}
};

// 0 shows the black level, 1 the white one.
struct ReferenceLevelMillivolt : ManagerDefaults<double> {
    u32 levelInVolts;

    explicit ReferenceLevelMillivolt(u32 level);
    double getValue(AttributeOwner& owner, bool, Status& status) const;
    void setValue(AttributeOwner& owner, const double& millivolts, bool, Status& status);
};

struct MaxWhiteRefVoltGorup : UnitManager<double> {
    double getValue(GrabixAcqUnit& unit, bool, Status&) const { return unit.board().info().revision > 2 ? 1.26 : 0.8; }
};
