// Exported functions that read and write the registers of a board, one by one or in blocks.
#include <cstring>

#include "api/device_frame.h"
#include "grabix/grabix.h"
#include "grabix/tools.h"
#include "platform/memory_block.h"

namespace {

// Calls `write`. Writes to the calibration memory need one request before them and another one after them. The second
// request must be sent even if the write has failed.
template <class Write>
void writeToWindow(u32 window, u32 device, Status& status, Write write)
{
    if (window != calibrationWindow) return write();
    kernelBeginRegisterWrite(device, status);
    write();
    Status endStatus;
    kernelEndRegisterWrite(device, endStatus);
    status.merge(endStatus);
}

struct Block {
    // `width` is the size of an item in bytes, and `count` is the number of items.
    u32 window, offset, width, count;
    void* items;
};

// Reads or writes a block. Sends the request that matches the width of its items.
template <class Request8, class Request16, class Request32>
void transfer(const Block& block, u32 device, Status& status, const Request8& request8, const Request16& request16,
              const Request32& request32)
{
    const MemoryBlock memory = MemoryBlock::wrap(block.items, u64{block.width} * block.count);
    const auto send = [&](const auto& request) {
        request(device, block.window, block.offset, memory.reference(), block.count, status);
    };
    switch (block.width) {
    case 1: return send(request8);
    case 2: return send(request16);
    case 4: return send(request32);
    default: status.fail(GRABIX_ERROR_NOT_SUPPORTED);
    }
}

template <class Value, class Request>
void writeValue(const Request& request, u32 device, u32 window, u32 offset, const void* from, Status& status)
{
    Value value;
    std::memcpy(&value, from, sizeof value);
    request(device, window, offset, value, status);
}

} // namespace

EXPORT int32_t imgRead(uint32_t serialNumber, uint32_t window, uint32_t offset, uint32_t width, void* value)
{
    if (!value) return GRABIX_ERROR_NULL_POINTER;
    return convertStatus(withDevice(serialNumber, GRABIX_ERROR_INVALID_INTERFACE, [&](u32 device, Status& status) {
        const auto store = [&](auto result) { std::memcpy(value, &result, sizeof result); };
        u64 wide = 0;
        switch (width) {
        case 1: return store(kernelRead8(device, window, offset, status));
        case 2: return store(kernelRead16(device, window, offset, status));
        case 4: return store(kernelRead32(device, window, offset, status));
        case 8: kernelRead64(device, window, offset, &wide, status); return store(wide);
        default: status.fail(GRABIX_ERROR_CANNOT_PERFORM);
        }
    }));
}

EXPORT int32_t imgWrite(uint32_t serialNumber, uint32_t window, uint32_t offset, uint32_t width, const void* value)
{
    if (!value) return GRABIX_ERROR_NULL_POINTER;
    return convertStatus(withDevice(serialNumber, GRABIX_ERROR_INVALID_INTERFACE, [&](u32 device, Status& status) {
        writeToWindow(window, device, status, [&] {
            switch (width) {
            case 1: return writeValue<u8>(kernelWrite8, device, window, offset, value, status);
            case 2: return writeValue<u16>(kernelWrite16, device, window, offset, value, status);
            case 4: return writeValue<u32>(kernelWrite32, device, window, offset, value, status);
            case 8: return writeValue<u64>(kernelWrite64, device, window, offset, value, status);
            default: status.fail(GRABIX_ERROR_CANNOT_PERFORM);
            }
        });
    }));
}

EXPORT int32_t grabixuReadBlock(uint32_t serialNumber, uint32_t window, uint32_t offset, uint32_t width, uint32_t count,
                                void* items)
{
    if (!items) return GRABIX_ERROR_NULL_POINTER;
    return convertStatus(withDevice(serialNumber, GRABIX_ERROR_INVALID_INTERFACE, [&](u32 device, Status& status) {
        transfer({window, offset, width, count, items}, device, status, kernelReadBlock8, kernelReadBlock16,
                 kernelReadBlock32);
    }));
}

EXPORT int32_t grabixuWriteBlock(uint32_t serialNumber, uint32_t window, uint32_t offset, uint32_t width,
                                 uint32_t count, const void* items)
{
    if (!items) return GRABIX_ERROR_NULL_POINTER;
    return convertStatus(withDevice(serialNumber, GRABIX_ERROR_INVALID_INTERFACE, [&](u32 device, Status& status) {
        writeToWindow(window, device, status, [&] {
            transfer({window, offset, width, count, const_cast<void*>(items)}, device, status, kernelWriteBlock8,
                     kernelWriteBlock16, kernelWriteBlock32);
        });
    }));
}
