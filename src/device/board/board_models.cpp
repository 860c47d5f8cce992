#include "device/board/board_models.h"

#include "device/board/board_third_gen.h"

namespace {

template <class Board>
std::unique_ptr<GrabixBoard> make(const BoardModel& model, KernelDevice device, const BoardInfo& info, Status& status)
{
    return std::make_unique<Board>(model, std::move(device), info, status);
}

} // namespace

std::span<const BoardModel> boardModels()
{
    constexpr auto drumelBased = make<GrabixBoardDrumelBased>;
    // clang-format off
    static const std::vector<BoardModel>& models = *new std::vector<BoardModel>{
        {0x6011, {}},                                               // Tavik
        {0x6012, {}},                                               // Relup
        {0x6014, {}},                                               // Somav
        {0x6015, {}},                                               // Pudex
        {0x6016, {}},                                               // Gorup
        {0x6017, {}},                                               // Hesk
        {0x6018, {}},                                               // Jalvo
        {0x6019, {}},                                               // Kimro
        {0x6020, {2, 4}, 4, drumelBased},                           // Lobet
        {0x6021, {}},                                               // Mivra
        {0x6022, {0, 3}, 1, drumelBased},                           // Nusto
        {0x6023, {1, 3}, 1, drumelBased},                           // Opril
        {0x6024, {7}, 1, drumelBased},                              // Pexul
        {0x6025, {8}, BoardModel::everyBoard, drumelBased},         // Qorba
        {0x6026, {9}, BoardModel::everyBoard, drumelBased},         // Rusel
        {BoardModel::smartCamera, {5}},                             // Sorvik
    };
    // clang-format on
    return models;
}

u32 columnOf(const BoardModel& model)
{
    return static_cast<u32>(&model - boardModels().data());
}
