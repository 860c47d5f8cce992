// The classes for each second-generation model. A model combines a board class, which several models can share, with a
// unit class.
#pragma once

#include "device/secondgen/acq_unit_analog.h"
#include "device/secondgen/acq_unit_decoder.h"
#include "device/secondgen/acq_unit_digital.h"
#include "device/secondgen/acq_unit_relup.h"

class GrabixBoardGroup1Analog : public GrabixBoardGroup1 {
public:
    void setClockFrequency(double hertz, Status& status) final;

protected:
    using GrabixBoardGroup1::GrabixBoardGroup1;
};

class GrabixBoardGroup1Digital : public GrabixBoardGroup1 {
public:
    void setClockFrequency(double hertz, Status& status) final;

protected:
    GrabixBoardGroup1Digital(const BoardModel& model, KernelDevice device, const BoardInfo& info, Status& status);
};

template <class Board, class Unit>
class SecondGenModel final : public Board {
public:
    SecondGenModel(const BoardModel& model, KernelDevice device, const BoardInfo& info, Status& status)
        : Board(model, std::move(device), info, status)
    {
    }

private:
    std::shared_ptr<GrabixAcqUnit> createAcqUnit(u32 index, Status& status) override
    {
        return std::make_shared<Unit>(*this, index, status);
    }
};

using GrabixBoardTavik = SecondGenModel<GrabixBoardSecondGen, GrabixAcqUnitTavik>;
using GrabixBoardGorup = SecondGenModel<GrabixBoardSecondGen, GrabixAcqUnitGorup>;
using GrabixBoardRelup = SecondGenModel<GrabixBoardSecondGen, GrabixAcqUnitRelup>;
using GrabixBoardSomav = SecondGenModel<GrabixBoardGroup1Analog, GrabixAcqUnitSomav>;
using GrabixBoardPudex = SecondGenModel<GrabixBoardGroup1Analog, GrabixAcqUnitPudex>;
using GrabixBoardHesk = SecondGenModel<GrabixBoardGroup1Digital, GrabixAcqUnitHesk>;
using GrabixBoardJalvo = SecondGenModel<GrabixBoardGroup1Digital, GrabixAcqUnitJalvo>;
using GrabixBoardKimro = SecondGenModel<GrabixBoardGroup1Digital, GrabixAcqUnitKimro>;
using GrabixBoardMivra = SecondGenModel<GrabixBoardGroup1Digital, GrabixAcqUnitMivra>;
