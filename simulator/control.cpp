#include "simulator/control.h"

#include "simulator/driver.h"
#include "simulator/installer.h"
#include "simulator/plans.h"

namespace simulator {

void setBoards(const std::vector<BoardDescription>& boards, const std::vector<std::array<u32, 2>>& failedDevices)
{
    Driver::get().setBoards(boards, failedDevices);
}

void reset()
{
    Plans::get().forget();
    forgetCameraFolders();
    Driver::get().interfacesDeployed = false;
    Driver::get().setBoards(defaultBoards(), {});
}

void setCamera(const CameraSettings& settings, u32 board, u32 channel)
{
    const std::shared_ptr<Board> changed = Driver::get().boardAt(board);
    const std::lock_guard lock(changed->lock);
    changed->channels.at(channel).camera = settings;
    changed->changed.notify_all();
}

void setLine(LineKind kind, u32 line, bool high, u32 transitions, u32 board)
{
    const std::shared_ptr<Board> changed = Driver::get().boardAt(board);
    const std::lock_guard lock(changed->lock);
    changed->lines.set(kind, line, high, transitions);
}

void setEncoderPosition(u64 position, u32 board)
{
    const std::shared_ptr<Board> changed = Driver::get().boardAt(board);
    const std::lock_guard lock(changed->lock);
    changed->encoderPosition = position;
    changed->changed.notify_all();
}

void failRequest(u32 id, i32 status, u32 nth)
{
    Plans::get().failRequest(id, status, nth);
}

void startTrace()
{
    Plans::get().startTrace();
}

std::vector<TracedRequest> takeTrace()
{
    return Plans::get().takeTrace();
}

} // namespace simulator
