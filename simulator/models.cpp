// The descriptions of the 16 models, and the boards that are present by default.
#include <bit>
#include <cstring>
#include <stdexcept>

#include "simulator/control.h"

namespace simulator {

namespace {

constexpr u32 megabyte = 0x100000;
constexpr u32 eventWindow = 3; // the register window of the event slots
constexpr u32 smartCameraCode = 0x6142;

struct Model {
    u32 typeCode;
    const char* name;
    u32 units, external, synlink, isoInputs, isoOutputs;
    u32 onboardMemory;
    u32 clockGenerator; // 0: none, 1: FS6377, 2: CGS410
    u32 revision;
    bool hasGainFactors = false;
};

// clang-format off
constexpr Model models[] = {
    // code   name     units ext syn in out  memory         clock revision
    {0x6011, "Tavik",    1,   4,  0,  0,  0, 16 * megabyte,   0,    1},
    {0x6012, "Relup",    1,   4,  0,  0,  0,  0,              0,    5},
    {0x6014, "Somav",    1,   4,  7,  0,  0, 16 * megabyte,   1,    1, true},
    {0x6015, "Pudex",    1,   4,  7,  0,  0, 16 * megabyte,   1,    1, true},
    {0x6016, "Gorup",    1,   4,  0,  0,  0, 32 * megabyte,   0,    3},
    {0x6017, "Hesk",     1,   4,  7,  0,  0, 64 * megabyte,   2,    1},
    {0x6018, "Jalvo",    1,   4,  7,  0,  0, 64 * megabyte,   1,    1},
    {0x6019, "Kimro",    1,   4,  7,  0,  0, 64 * megabyte,   1,    1},
    {0x6020, "Lobet",    2,   4,  7,  2,  2,  0,              0,    1},
    {0x6021, "Mivra",    1,   4,  7,  0,  0, 64 * megabyte,   1,    1},
    {0x6022, "Nusto",    1,   4,  7,  2,  2,  0,              0,    1},
    {0x6023, "Opril",    2,   4,  7,  2,  2,  0,              0,    1},
    {0x6024, "Pexul",    1,   4,  7,  2,  2,  0,              0,    1},
    {0x6025, "Qorba",    1,   4,  7,  2,  2,  0,              0,    1},
    {0x6026, "Rusel",    2,   4,  7,  2,  2,  0,              0,    1},
    {0x6142, "Sorvik",   1,   0,  0,  2,  2,  0,              0,    1},
};
// clang-format on

} // namespace

BoardDescription describeModel(u32 typeCode)
{
    const bool isSmartCamera = (typeCode & 0xFF0F) == (smartCameraCode & 0xFF0F);
    for (const Model& model : models) {
        if (model.typeCode != (isSmartCamera ? smartCameraCode : typeCode)) continue;
        BoardDescription board;
        BoardInfo& info = board.info;
        info.typeCode = typeCode;
        info.serialNumber = typeCode << 16 | 1;
        info.pciDevice = static_cast<u16>(typeCode);
        info.revision = model.revision;
        info.maxClockFrequency = 50000000;
        std::strcpy(info.name, model.name);
        info.externalLines = model.external;
        info.synlinkLines = model.synlink;
        info.isoInputs = model.isoInputs;
        info.isoOutputs = model.isoOutputs;
        info.clockGenerator = model.clockGenerator;
        info.maxLaneWidth = info.laneWidth = 4;
        info.units = model.units;
        info.reachesAbove4GB = 1;
        board.onboardMemory = model.onboardMemory;
        for (const auto entry :
             {capability::testImages, capability::camera, capability::binaryLookupTables, capability::pulseUpdate})
            board.capabilities.value[entry] = 1;

        // The board has ten event slots, four of them in the first range, and six pulse slots.
        board.registers = {{eventWindow, 140, 4 << 5 | 10}, {controlWindow, 1024, 6}};
        // The calibration of the analog front end: 17 factors of 1, and the offset 512 (see analog_front_end.cpp).
        if (model.hasGainFactors) {
            for (u32 offset = 272; offset <= 336; offset += 4)
                board.registers.push_back({calibrationWindow, offset, std::bit_cast<u32>(1.0f)});
            board.registers.push_back({calibrationWindow, 340, 512});
        }
        return board;
    }
    throw std::invalid_argument("no model has this type code");
}

std::vector<BoardDescription> defaultBoards()
{
    std::vector<BoardDescription> boards;
    for (const u32 typeCode : {0x6026, 0x6020, 0x6022, 0x6023, 0x6024, 0x6025, 0x6011, 0x6012, 0x6014, 0x6015, 0x6016,
                               0x6017, 0x6018, 0x6019, 0x6021, 0x6142})
        boards.push_back(describeModel(typeCode));
    return boards;
}

} // namespace simulator
