// Asking the kernel driver about a device that needn't be open, without keeping its users waiting.
#pragma once

#include "runtime/kernel_channel.h"

// 0 when there is no such device. The handle is never closed.
inline u32 lookAtDevice(u32 serialNumber, Status& status)
{
    constexpr u32 onlyLook = 1;
    u32 device = 0;
    u8 firstOpen = 0;
    kernelOpenDevice(serialNumber, onlyLook, &device, &firstOpen, status);
    return device;
}
