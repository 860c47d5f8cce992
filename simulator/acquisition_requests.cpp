// Requests for acquisitions: the channels of a board, and the news that the driver reports to the library.
#include "simulator/request_table.h"

#include <algorithm>

namespace simulator {

namespace {

u32 getLostFrames(Channel& channel, u32* numbers, u32 capacity)
{
    const std::vector<u32>& lost = channel.lostFrames();
    const std::size_t count = std::min<std::size_t>(capacity, lost.size());
    std::copy_n(lost.begin(), count, numbers);
    return static_cast<u32>(count);
}

// Returns 1 if the camera's power supply works. Otherwise returns 0, and reports the fault in the status.
u32 getPowerFault(Channel& channel, Status& status)
{
    if (channel.camera.powerFault == 0) return 1;
    status.fail(channel.camera.powerFault);
    return 0;
}

} // namespace

void addAcquisitionRequests(RequestTable& table)
{
    table.channel(kernelLockBufferList, &Channel::lockBufferList);
    table.channel(kernelUnlockBufferList, &Channel::unlockBufferList);
    table.channel(kernelCommitAcquisition, &Channel::commit);
    table.channel(kernelUncommitAcquisition, &Channel::uncommit);
    table.channel(kernelArmAcquisition, &Channel::arm);
    table.channel(kernelStartAcquisition, &Channel::start);
    table.channel(kernelStopAcquisition, &Channel::stop);
    table.channel(kernelStopAcquisitionThirdGen, &Channel::stopSoon);
    table.channel(kernelLeaveStopped, &Channel::halt);
    table.channel(kernelReserveAcquisitionResources, [](Channel& channel, u32) { channel.reportFrameStarts(true); });
    table.channel(kernelReleaseAcquisitionResources, [](Channel& channel) { channel.reportFrameStarts(false); });
    table.board(kernelSetStatusBlock,
                [](Board& board, u32, ChannelArea* area) { area->capabilities = board.description.capabilities; });

    table.channel(kernelGetLastTransferredBufferNumber,
                  [](Channel& channel, u32* number) { *number = channel.lastNumber(channel.transferred()); });
    table.channel(kernelGetLastAcquiredBufferNumber,
                  [](Channel& channel, u32* number) { *number = channel.lastNumber(channel.acquired()); });
    table.channel(kernelGetLastTransferredBufferIndex,
                  [](Channel& channel) { return channel.lastIndex(channel.transferred()); });
    table.channel(kernelGetLastAcquiredBufferIndex,
                  [](Channel& channel) { return channel.lastIndex(channel.acquired()); });
    // The driver signals the interrupt event for every buffer anyway, so there is nothing to arm.
    table.channel(kernelArmTransferredWait,
                  [](Channel& channel, u32 number) { return channel.isAhead(number, channel.transferred()); });
    table.channel(kernelArmAcquiredWait,
                  [](Channel& channel, u32 number) { return channel.isAhead(number, channel.acquired()); });
    table.channel(kernelDisarmTransferredWait, [](Channel&) {});
    table.channel(kernelDisarmAcquiredWait, [](Channel&) {});
    table.channel(kernelGetBufferActualHeight, &Channel::linesIn);
    table.channel(kernelGetLostFrameCount, &Channel::lostFrameCount);
    table.channel(kernelGetLostFramesList, getLostFrames);

    table.channel(kernelExamineBuffer, &Channel::examine);
    table.channel(kernelReleaseExaminedBuffer, [](Channel& channel, u32) { channel.release(); });
    // The destination is a physical address, which the simulator can't write to.
    table.channel(kernelPrepareOnboardCopy, [](Channel&, u32, u64, u32, u8) {});
    table.channel(kernelReadOnboardBuffer, &Channel::readOnboard);
    table.channel(kernelReleaseOnboardBuffer, [](Channel&, u32) {});

    table.board(kernelRegisterInterruptEvent, [](Board& board, u64 event) { board.event = event; });
    table.board(kernelUnregisterInterruptEvent, [](Board& board) { board.event = 0; });
    table.board(kernelReadInterruptStatus,
                [](Board& board, u8 clear, InterruptStatusSnapshot* snapshot) { *snapshot = board.readNews(clear); });

    // These requests are for second-generation boards, which have a single channel.
    table.board(kernelProgramSamsungDecoder,
                [](Board& board, u32 registers) { board.channels[0].path.programDecoder(registers); });
    table.board(kernelProgramGorupFrontEnd,
                [](Board& board, const ColorPathRecord* record) { board.channels[0].path.programColorPath(*record); });
    table.board(kernelProgramAcquisitionWindow, [](Board& board, const AcquisitionWindowBlock* window) {
        board.channels[0].path.programWindow(*window);
    });

    // These requests have no effect, because the setup record contains the same region.
    table.board(kernelProgramControlFPGAROI, [](Board&, u32, u32, u32, u32) {});
    table.channel(kernelProgramROIThirdGen, [](Channel&, u32, u32, u32, u32, u32, u32) {});

    table.channel(kernelGetPoCLFault, getPowerFault);
    table.channel(kernelSetPoCLEnable, [](Channel&, u8) {});
    table.board(kernelGetPoCLStatus, [](Board& board, u32) { return board.description.powerStatus; });
}

} // namespace simulator
