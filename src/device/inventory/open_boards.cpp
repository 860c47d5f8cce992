// The open boards of the process: finding them by id, opening units on them, closing them.
#include <algorithm>
#include <mutex>

#include "device/buffers/driver_buffers.h"
#include "device/inventory/board_models.h"
#include "device/inventory/board_reference.h"
#include "device/signals/trigger_drives.h"
#include "runtime/process.h"

// Which boards there are, and how many references each has. Its lock is taken while a board is held, never the other
// way round; only a board that nobody can reach yet, or any more, is made and destroyed under it.
class BoardTable {
public:
    static BoardTable& get()
    {
        static BoardTable& table = *new BoardTable;
        return table;
    }

    // Counts a reference to the board that fits, which `create` makes when none does.
    template <class Predicate, class Create>
    GrabixBoard* refer(Predicate fits, Create create)
    {
        const std::lock_guard lock(mutex);
        for (const auto& board : boards_)
            if (fits(*board)) return refer(*board);
        std::unique_ptr<GrabixBoard> board = create();
        if (!board) return nullptr;
        boards_.push_back(std::move(board));
        return refer(*boards_.back());
    }

    // The last reference to a board without open units destroys it.
    void release(GrabixBoard* board)
    {
        const std::lock_guard lock(mutex);
        if (--board->references_ > 0 || !board->units_.empty()) return;
        boards_.erase(
            std::find_if(boards_.begin(), boards_.end(), [&](const auto& each) { return each.get() == board; }));
    }

    template <class Predicate>
    u32 countOpen(Predicate fits)
    {
        const std::lock_guard lock(mutex);
        return static_cast<u32>(std::count_if(
            boards_.begin(), boards_.end(), [&](const auto& board) { return !board->units_.empty() && fits(*board); }));
    }

    std::weak_ptr<const GrabixAcqUnit> watchUnit(u32 id)
    {
        const std::lock_guard lock(mutex);
        for (const auto& board : boards_)
            if (board->key_ == InterfaceId::keyOf(id) && board->units_.contains(InterfaceId::unitOf(id)))
                return board->units_.at(InterfaceId::unitOf(id));
        return {};
    }

    std::mutex mutex;

private:
    static GrabixBoard* refer(GrabixBoard& board)
    {
        ++board.references_;
        return &board;
    }

    std::vector<std::unique_ptr<GrabixBoard>> boards_;
};

namespace {

using InterfaceId::keyOf;

std::unique_ptr<GrabixBoard> noBoard()
{
    return nullptr;
}

} // namespace

BoardReference::BoardReference(GrabixBoard* board) : board_(board)
{
    if (board_) board_->access_.acquireExclusive();
}

BoardReference::BoardReference(BoardReference&& other) noexcept
    : board_(std::exchange(other.board_, nullptr)), unit_(std::move(other.unit_))
{
}

void BoardReference::release()
{
    unit_.reset(); // a closed unit may go with this, and its board must still be held
    if (!board_) return;
    board_->access_.release();
    BoardTable::get().release(board_);
}

BoardReference GrabixBoard::find(u32 id)
{
    if (id == 0) return {};
    BoardReference reference(
        BoardTable::get().refer([id](const GrabixBoard& board) { return board.key_ == keyOf(id); }, noBoard));
    if (!reference.board_) return {};
    const auto& units = reference.board_->units_;
    if (const auto found = units.find(InterfaceId::unitOf(id)); found != units.end()) reference.unit_ = found->second;
    return reference;
}

void GrabixBoard::setInterfaceName(std::string name)
{
    const std::lock_guard lock(BoardTable::get().mutex);
    interfaceName_ = std::move(name);
}

template <class Predicate, class Create>
BoardReference GrabixBoard::openUnit(u32 unit, Predicate fits, Create create, Status& status)
{
    if (status.failed()) return {};
    if (isProcessDetaching()) { // nobody would close it
        status.fail(GRABIX_ERROR_CANNOT_PERFORM);
        return {};
    }
    BoardReference reference(BoardTable::get().refer(fits, create));
    if (reference.board_) reference.unit_ = reference.board_->openAcqUnit(unit, status);
    return reference;
}

BoardReference GrabixBoard::openBySerialNumber(u32 serialNumber, u32 unit, Status& status)
{
    const auto fits = [serialNumber](const GrabixBoard& board) {
        return board.device_.isHardware() && board.info_.serialNumber == serialNumber;
    };
    return openUnit(
        unit, fits, [&] { return createForDevice(serialNumber, status); }, status);
}

BoardReference GrabixBoard::openByIndex(u32 index, u32 unit, Status& status)
{
    constexpr u32 mostBoards = 256;
    std::vector<u32> serialNumbers(std::min(index + u64{1}, u64{mostBoards}));
    Status asking;
    const u32 count = kernelGetSerialNumbers(serialNumbers.data(), static_cast<u32>(serialNumbers.size()), asking);
    if (index < serialNumbers.size() && index < count) return openBySerialNumber(serialNumbers[index], unit, status);
    status.replace(asking.code() == GRABIX_ERROR_OUT_OF_MEMORY ? asking.code() : GRABIX_ERROR_INVALID_INTERFACE);
    return {};
}

BoardReference GrabixBoard::openByInterfaceType(u32 typeCode, u32 unit, Status& status)
{
    BoardInfo info;
    info.typeCode = typeCode;
    info.clockGenerator = 2;
    info.units = 2;
    return openUnit(
        unit, [](const GrabixBoard&) { return false; }, [&] { return createForType(KernelDevice(), info, status); },
        status);
}

std::unique_ptr<GrabixBoard> GrabixBoard::createForDevice(u32 serialNumber, Status& status)
{
    constexpr u32 forBoardObject = 0;
    u32 handle = 0;
    u8 firstOpen = 0;
    kernelOpenDevice(serialNumber, forBoardObject, &handle, &firstOpen, status);
    if (status.failed()) return nullptr;
    KernelDevice device(handle, firstOpen != 0);
    BoardInfo info;
    kernelGetDeviceInfo(handle, &info, status);
    status.merge(info.status);
    return createForType(std::move(device), info, status);
}

std::unique_ptr<GrabixBoard> GrabixBoard::createForType(KernelDevice device, const BoardInfo& info, Status& status)
{
    if (status.failed()) return nullptr;
    const KnownModel* const model = findBoardModel(info.typeCode);
    if (!model) {
        status.fail(GRABIX_ERROR_UNKNOWN_DEVICE_TYPE);
        return nullptr;
    }
    std::unique_ptr<GrabixBoard> board = model->create(*model, std::move(device), info, status);
    board->initialize(status);
    return status.ok() ? std::move(board) : nullptr;
}

std::shared_ptr<GrabixAcqUnit> GrabixBoard::openAcqUnit(u32 index, Status& status)
{
    if (index >= info_.units) status.fail(GRABIX_ERROR_NO_SUCH_PORT);
    if (getAcqUnit(index)) status.fail(GRABIX_ERROR_DEVICE_IN_USE);
    if (status.failed()) return nullptr;
    std::shared_ptr<GrabixAcqUnit> unit = createAcqUnit(index, status);
    decltype(units_) entry{{index, unit}}; // made first: nothing may fail once the unit is open
    unit->changeExecutionState(ExecutionState::Open, status);
    if (status.failed()) return nullptr;
    const std::lock_guard lock(BoardTable::get().mutex);
    units_.merge(entry);
    interrupts_->setListener(index, unit.get());
    return unit;
}

void GrabixBoard::closeAcqUnit(u32 index, ImageBuffers buffers, Status& status)
{
    std::shared_ptr<GrabixAcqUnit> unit;
    {
        const std::lock_guard lock(BoardTable::get().mutex);
        const auto found = units_.find(index);
        if (found == units_.end()) return;
        unit = std::move(found->second);
        units_.erase(found);
    }
    interrupts_->setListener(index, nullptr);
    // One that a tool has taken to Closed can have been given drives since, and none may outlast its unit.
    if (unit->changeExecutionState(ExecutionState::Closed, status) == ExecutionState::Closed)
        triggerDrives_->removeForUnit(index, DrivenLevel::preserve);
    unit->disposeOwnBufferList();
    letInterfaceBuffersGo(unit->getInterfaceId(), buffers);
}

void GrabixBoard::closeUnits()
{
    Status ignored;
    while (!units_.empty()) closeAcqUnit(units_.begin()->first, ImageBuffers::free, ignored);
}

void GrabixBoard::closeAll()
{
    const auto isOpen = [](const GrabixBoard& board) { return !board.units_.empty(); };
    for (;;) {
        const BoardReference reference(BoardTable::get().refer(isOpen, noBoard));
        if (!reference.board_) return;
        reference.board_->closeUnits();
    }
}

u32 GrabixBoard::getNumOpenBoards()
{
    return BoardTable::get().countOpen([](const GrabixBoard&) { return true; });
}

bool GrabixBoard::isOpen(u32 id)
{
    return id != 0 && BoardTable::get().countOpen([id](const GrabixBoard& board) { return board.key_ == keyOf(id); });
}

std::weak_ptr<const GrabixAcqUnit> GrabixBoard::watchUnit(u32 id)
{
    return BoardTable::get().watchUnit(id);
}
