#include "device/inventory/board_models.h"

#include <algorithm>

#include "device/secondgen/models_second_gen.h"
#include "device/smartcamera/board_sorvik.h"
#include "device/thirdgen/board_third_gen.h"

namespace {

template <class Board>
std::unique_ptr<GrabixBoard> make(const BoardModel& model, KernelDevice device, const BoardInfo& info, Status& status)
{
    return std::make_unique<Board>(model, std::move(device), info, status);
}

} // namespace

std::span<const KnownModel> boardModels()
{
    static const std::vector<KnownModel>& models = *new std::vector<KnownModel>{
        {{Tavik, 0x6011}, make<GrabixBoardTavik>},
        {{Relup, 0x6012}, make<GrabixBoardRelup>},
        {{Somav, 0x6014}, make<GrabixBoardSomav>},
        {{Pudex, 0x6015}, make<GrabixBoardPudex>},
        {{Gorup, 0x6016}, make<GrabixBoardGorup>},
        {{Hesk, 0x6017}, make<GrabixBoardHesk>},
        {{Jalvo, 0x6018}, make<GrabixBoardJalvo>},
        {{Kimro, 0x6019}, make<GrabixBoardKimro>},
        {{Lobet, 0x6020, {2, 4}, 4}, make<GrabixBoardDrumelBased>},
        {{Mivra, 0x6021}, make<GrabixBoardMivra>},
        {{Nusto, 0x6022, {0, 3}, 1}, make<GrabixBoardDrumelBased>},
        {{Opril, 0x6023, {1, 3}, 1}, make<GrabixBoardDrumelBased>},
        {{Pexul, 0x6024, {7}, 1}, make<GrabixBoardDrumelBased>},
        {{Qorba, 0x6025, {8}}, make<GrabixBoardDrumelBased>},
        {{Rusel, 0x6026, {9}}, make<GrabixBoardDrumelBased>},
        // This must stay the last row, because grabixuGetSupportedInterfaceTypes() moves the last one to the front.
        {{Sorvik, 0x61FF, {5}}, make<GrabixBoardSorvik>},
    };
    return models;
}

const KnownModel* findBoardModel(u32 typeCode)
{
    const auto models = boardModels();
    const auto found =
        std::ranges::find_if(models, [&](const BoardModel& model) { return model.matchesTypeCode(typeCode); });
    return found == models.end() ? nullptr : &*found;
}
