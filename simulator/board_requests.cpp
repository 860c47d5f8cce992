// Requests to a board: its description, its registers, and services such as reading the temperature.
#include <algorithm>
#include <filesystem>
#include <fstream>

#include "simulator/request_table.h"

namespace simulator {

namespace {

template <class Value>
Value readRegister(Board& board, u32 window, u32 offset, Status& status)
{
    Value value{};
    board.registers.read(window, offset, &value, sizeof value, status);
    return value;
}

template <class Value>
void writeRegister(Board& board, u32 window, u32 offset, Value value, Status& status)
{
    board.registers.write(window, offset, &value, sizeof value, status);
}

Memory findItems(u32 block, u32 count, u32 itemSize, Status& status)
{
    const Memory memory = memoryBlock(block);
    if (memory.size < u64(count) * itemSize) status.fail(GRABIX_ERROR_CHIP_ADDRESS_RANGE);
    return memory;
}

template <class Item>
void readRegisters(Board& board, u32 window, u32 offset, u32 block, u32 count, Status& status)
{
    const Memory items = findItems(block, count, sizeof(Item), status);
    if (status.ok()) board.registers.read(window, offset, items.data, u64(count) * sizeof(Item), status);
}

template <class Item>
void writeRegisters(Board& board, u32 window, u32 offset, u32 block, u32 count, Status& status)
{
    const Memory items = findItems(block, count, sizeof(Item), status);
    if (status.ok()) board.registers.write(window, offset, items.data, u64(count) * sizeof(Item), status);
}

// The bitstreams that are installed with the driver. Camera files name them without a folder.
constexpr std::wstring_view installedBitstreams[] = {
    L"EP1S20_CL_TCxTx_Base.dat",
    L"CL_TCxTx_Base-Class01.dat",
    L"CL_TCxTx_Base-Class02.dat",
    L"Class07.dat",
    L"Class08.dat",
    L"Class09.dat",
};

bool programFPGA(Board&, const wchar_t* path, u8, u32, Status& status)
{
    if (std::ranges::count(installedBitstreams, std::wstring_view(path))) return true;
    const std::filesystem::path file(path);
    std::error_code error;
    if (!std::filesystem::is_regular_file(file, error))
        status.fail(GRABIX_ERROR_BITSTREAM_NOT_FOUND);
    else if (std::ifstream(file, std::ios::binary).get() == std::ifstream::traits_type::eof())
        status.fail(GRABIX_ERROR_BITSTREAM_CORRUPT);
    return status.ok();
}

} // namespace

void addBoardRequests(RequestTable& table)
{
    table.board(kernelGetDeviceInfo, [](Board& board, BoardInfo* info, Status& status) {
        if (info->size < sizeof *info) return status.fail(GRABIX_ERROR_CANNOT_PERFORM);
        *info = board.description.info;
    });

    table.board(kernelRead8, readRegister<u8>);
    table.board(kernelRead16, readRegister<u16>);
    table.board(kernelRead32, readRegister<u32>);
    table.board(kernelRead64, [](Board& board, u32 window, u32 offset, u64* value, Status& status) {
        *value = readRegister<u64>(board, window, offset, status);
    });
    table.board(kernelWrite8, writeRegister<u8>);
    table.board(kernelWrite16, writeRegister<u16>);
    table.board(kernelWrite32, writeRegister<u32>);
    table.board(kernelWrite64, writeRegister<u64>);
    table.board(kernelReadBlock8, readRegisters<u8>);
    table.board(kernelReadBlock16, readRegisters<u16>);
    table.board(kernelReadBlock32, readRegisters<u32>);
    table.board(kernelWriteBlock8, writeRegisters<u8>);
    table.board(kernelWriteBlock16, writeRegisters<u16>);
    table.board(kernelWriteBlock32, writeRegisters<u32>);
    table.board(kernelBeginRegisterWrite, [](Board& board) { board.registers.beginWrite(); });
    table.board(kernelEndRegisterWrite, [](Board& board) { board.registers.endWrite(); });

    table.board(kernelGetOnboardMemoryInfo,
                [](Board& board, u32, u8, u32* size) { *size = board.description.onboardMemory; });
    table.board(kernelSetMorloMemorySize, [](Board& board, u32 size) { board.description.onboardMemory = size; });
    table.board(kernelGetCachedMasterInterrupts, [](Board&) { return 0; });
    table.board(kernelIsChipPresent, [](Board&, u32) { return 1; });
    table.board(kernelProgramFPGAFromFile, programFPGA);
    table.board(kernelHasExtendedIO, [](Board& board) { return board.description.extendedIO; });
    table.board(kernelReadPCIBridge, [](Board&, u16, u16, u32, u32) { return 0; });
    table.board(kernelGetPCILocation, [](Board& board, u32* bus, u32* device, u32* function) {
        const auto& location = board.description.pciLocation;
        *bus = location[0], *device = location[1], *function = location[2];
    });
    table.board(kernelGetChipTemperature, [](Board& board, i32* busChipThenFPGA) {
        std::copy_n(board.description.temperatures.begin(), 2, busChipThenFPGA);
    });
    table.board(kernelGetBoardHealth, [](Board& board, u32) { return board.description.health; });
    table.board(kernelWriteSensorSettings,
                [](Board& board, const SorvikSensorSettings* changes) { board.channels[0].changeSensor(*changes); });

    // These settings have no effect on the simulation. Tests find them in the recorded requests.
    const auto accept = [](Board&, auto...) {};
    table.board(kernelRelupSerializerTest1, accept);
    table.board(kernelRelupSerializerTest2, accept);
    table.board(kernelProgramMicrolinearPLL, accept);
    table.board(kernelProgramICS1523PLL, accept);
    table.board(kernelWriteClockGeneratorRegisters, accept);
    table.board(kernelSetClockPostDivider, accept);
    table.board(kernelGetDecoderCapabilities, [](Board&) { return 1; }); // 1: gain codes have nine bits
    table.board(kernelProgramTavikFrontEnd, accept);
    table.board(kernelProgramCameraLinkFrontEnd, accept);
    table.board(kernelSetRelupOffsetCode, accept);
    table.board(kernelSetRelupGainCode, accept);
    table.board(kernelSetRelupReferenceRange, accept);
}

} // namespace simulator
