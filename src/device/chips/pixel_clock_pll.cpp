#include "device/chips/pixel_clock_pll.h"

#include "device/chips/register_image.h"
#include "grabix/attributes.h"

void MicrolinearData::program(u32 device, Status& status) const
{
    const ChipSettings unit(unit_, status);
    const u32 samples = 2 * unit.number(IMG_ATTR_SAMPLES_PER_LINE) - 1024;
    const u32 delay = unit.number(IMG_ATTR_HDELAY) + 64;
    const u32 lockSpeed = unit.number(IMG_ATTR_LOCK_SPEED);
    const u32 speedCode = lockSpeed == 0 ? 3 : lockSpeed == 3 ? 2 : 1;
    // Each register has four bits.
    const std::array<u32, 11> registers = {
        unit.bit(IMG_ATTR_CSYNC_HIGH_TRUE, 0) | unit.bit(IMG_ATTR_HVSYNC_HIGH_TRUE, 1) |
            unit.bit(IMG_ATTR_CLAMP_HIGH_TRUE, 2) | unit.bit(IMG_ATTR_FAST_6431_CLK, 3),
        samples & 0xF,
        samples >> 4 & 0xF,
        (samples >> 8 & 7) | unit.bit(IMG_ATTR_BURST_GATE_ENABLED, 3),
        unit.bit(IMG_ATTR_RAW_CSYNC, 0) | unit.bit(IMG_ATTR_RAW_CLAMP, 1) | unit.bit(IMG_ATTR_EXTERNAL_SYNCS, 2) |
            unit.bit(IMG_ATTR_WIDE_VSYNC_BLANK, 3),
        delay & 0xF,
        (delay >> 4 & 7) | unit.bitUnless(IMG_ATTR_NOISE_GATE, 3),
        unit.bit(IMG_ATTR_6431_PIN3_OSC, 2),
        2 | unit.bit(IMG_ATTR_VCR_MODE, 2) | unit.bit(IMG_ATTR_6431_POWERED_DOWN, 3),
        speedCode | unit.bit(IMG_ATTR_VGA_MODE, 2) | unit.bit(IMG_ATTR_6431_DIVIDE_BY_4, 3),
        unit.number(IMG_ATTR_6431_FREQ_STD) | (board_.specificInfo & 1) << 3,
    };
    sendRegisters(kernelProgramMicrolinearPLL, device, registers, status);
}

void ICS1523Data::program(u32 device, Status& status) const
{
    constexpr u32 fastestLock = 2; // this chip doesn't have the attribute's value 3
    const ChipSettings unit(unit_, status);
    const u32 samples = unit.number(IMG_ATTR_SAMPLES_PER_LINE) - 8;
    const std::array<u32, 8> registers = {
        0x68 | unit.bitUnless(IMG_ATTR_PLL_COAST, 0) | (unit.isSet(IMG_ATTR_HVSYNC_HIGH_TRUE) ? 2 : 4),
        std::min(unit.number(IMG_ATTR_LOCK_SPEED), fastestLock) | unit.number(IMG_ATTR_PLL_VCO_DIVIDER) << 4,
        samples,
        samples >> 8 & 0xF,
        unit.number(IMG_ATTR_DPA_OFFSET) | 0x80,
        3,
        2,
        0,
    };
    sendRegisters(kernelProgramICS1523PLL, device, registers, status);
}
