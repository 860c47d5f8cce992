// Requests to the driver itself: finding and opening boards, memory, and parameters.
#include <algorithm>
#include <cstring>
#include <cwchar>
#include <optional>

#include "platform/pages.h"
#include "platform/parameter_store.h"
#include "platform/text.h"
#include "protocol/parameters.h"
#include "simulator/installer.h"
#include "simulator/request_table.h"

namespace simulator {

namespace {

// Stores a text in a buffer of `size` characters. If there is no text or it doesn't fit, stores an empty text and
// reports an error.
void deliver(const std::optional<std::string>& value, wchar_t* text, u32 size, Status& status)
{
    if (size == 0) return;
    const std::wstring wide = toWide(value.value_or(""));
    const bool fits = value && wide.size() < size;
    std::wcscpy(text, fits ? wide.c_str() : L"");
    if (!fits) status.fail(GRABIX_ERROR_INSTALLATION_CORRUPT);
}

u32 getSerialNumbers(u32* numbers, u32 capacity)
{
    const std::vector<u32> all = Driver::get().serialNumbers();
    std::copy_n(all.begin(), std::min<std::size_t>(capacity, all.size()), numbers);
    return static_cast<u32>(all.size());
}

void openDevice(u32 serialNumber, u32 kind, u32* device, u8* firstOpen, Status& status)
{
    bool isFirst = false;
    *device = Driver::get().open(serialNumber, kind != 0, isFirst, status);
    *firstOpen = isFirst;
}

void getFailedDeviceInfo(u32 block)
{
    const FailedDevices devices = Driver::get().failedDevices();
    const Memory memory = memoryBlock(block);
    const std::size_t size = std::min<std::size_t>(memory.size, devices.size() * sizeof devices[0]);
    if (size) std::memcpy(memory.data, devices.data(), size);
}

// The pages of an image are unmapped as soon as it is freed. If they stayed mapped, the library would mistake them for
// the application's own memory. The pages of a transfer counter are kept for reuse, because applications never get its
// address, and each opening of a port needs a new counter.
void allocate(u32 size, u8 contiguous, u8 below4GB, u32, KernelMemoryDescriptor* descriptor)
{
    const bool isCounter = size <= sizeof(u64) && contiguous && below4GB;
    allocateMemory(size, isCounter ? freePages : unmapPages, *descriptor);
}

void getParameterPath(i32 index, wchar_t* text, u32 size, Status& status)
{
    if (index == cameraFilesParameter) return deliver(provideCameraFolder(), text, size, status);
    const bool known = index >= 0 && index < static_cast<i32>(parameterNames.size());
    deliver(known ? readParameter("", parameterNames[index]) : std::nullopt, text, size, status);
}

} // namespace

void addDriverRequests(RequestTable& table)
{
    table.driver(kernelGetNumBoards, [] { return Driver::get().serialNumbers().size(); });
    table.driver(kernelGetSerialNumbers, getSerialNumbers);
    table.driver(kernelOpenDevice, openDevice);
    table.device(kernelCloseDevice, [](u32 device, Status& status) { Driver::get().close(device, status); });
    table.driver(kernelGetNumFailedDevices, [] { return Driver::get().failedDevices().size(); });
    table.driver(kernelGetFailedDeviceInfo, getFailedDeviceInfo);
    table.driver(kernelReinit, [] {}); // the list of boards is never out of date

    table.driver(kernelAllocateMemory, allocate);
    table.driver(kernelFreeMemory, [](KernelMemoryDescriptor* descriptor) { freeMemory(descriptor->address); });

    table.driver(kernelGetParameterPath, getParameterPath);
    table.driver(kernelDeleteParametersSubkey, [](const wchar_t* subkey, Status& status) {
        if (!deleteParameters(toUtf8(subkey))) status.fail(GRABIX_ERROR_INSTALLATION_CORRUPT);
    });
    table.driver(kernelGetParametersValue,
                 [](const wchar_t* subkey, const wchar_t* name, wchar_t* text, u32 size, Status& status) {
                     deliver(readParameter(toUtf8(subkey), toUtf8(name)), text, size, status);
                 });
    table.driver(kernelSetParametersValue,
                 [](const wchar_t* subkey, const wchar_t* name, const wchar_t* text, Status& status) {
                     if (!writeParameter(toUtf8(subkey), toUtf8(name), toUtf8(text)))
                         status.fail(GRABIX_ERROR_INSTALLATION_CORRUPT);
                 });
    table.driver(kernelGetDeployFlag, [] { return Driver::get().interfacesDeployed.load(); });
    table.driver(kernelSetDeployFlag, [](u8 deployed) { Driver::get().interfacesDeployed = deployed; });
}

} // namespace simulator
