#include "configfiles/interface_file_keys.h"

#include "configfiles/key_text.h"
#include "grabix/attributes.h"

namespace {

using enum AttributeValueType;
using enum KeyEntry::Set;
constexpr const char* port1Section = "[PORT1]";
constexpr u32 everyPort = KeyEntry::everyPort, unbound = camerafile::AttributeBinder::unbound;

// clang-format off
constexpr KeyEntry currentKeys[] = {
    {"Type",                headerSection,    basic, everyPort, U32,    unbound},
    {"Version",             headerSection,    basic, everyPort, U32,    unbound},
    {"InterfaceName",       interfaceSection, basic, everyPort, String, unbound},
    {"InterfaceTypeEx",     interfaceSection, basic, everyPort, U32,    IMG_ATTR_INTERFACE_TYPE_EX},
    {"SerialNumber",        interfaceSection, basic, everyPort, U32,    IMG_ATTR_GETSERIAL},
    {"Channel0",            port0Section,     basic, 0,         String, IMG_ATTR_CH0_CAMERA_FILE},
    {"Channel1",            port0Section,     basic, 0,         String, IMG_ATTR_CH1_CAMERA_FILE},
    {"Channel2",            port0Section,     basic, 0,         String, IMG_ATTR_CH2_CAMERA_FILE},
    {"Channel3",            port0Section,     basic, 0,         String, IMG_ATTR_CH3_CAMERA_FILE},
    {"DefaultChannel",      port0Section,     basic, 0,         U32,    IMG_ATTR_CHANNEL},
    {"SlaveAcqMode",        port0Section,     full,  0,         U32,    IMG_ATTR_LOCK_SELECT},
    {"CSYNCLinePolarity",   port0Section,     full,  0,         Bool,   IMG_ATTR_CSYNC_HIGH_TRUE},
    {"LUT",                 port0Section,     full,  0,         U32,    IMG_ATTR_LUT},
    {"BinaryThreshold",     port0Section,     full,  0,         U32,    IMG_ATTR_BIN_THRESHOLD_LOW},
    {"PCLKSelect",          port0Section,     full,  0,         U32,    IMG_ATTR_PCLK_SOURCE},
    {"FrameTimeOut",        port0Section,     full,  0,         U32,    IMG_ATTR_FRAMEWAIT_MSEC},
    {"Scale",               port0Section,     full,  0,         U32,    IMG_ATTR_HVSCALE},
    {"CSyncDirection",      port0Section,     full,  0,         Bool,   IMG_ATTR_INPUT_CSYNC},
    {"BinaryThresholdHigh", port0Section,     full,  0,         U32,    IMG_ATTR_BIN_THRESHOLD_HIGH},
    {"FreeRunGenlock",      port0Section,     full,  0,         Bool,   IMG_ATTR_FREERUN_GENLOCK},
    {"Channel0",            port1Section,     basic, 1,         String, IMG_ATTR_CH0_CAMERA_FILE},
    {"Channel1",            port1Section,     basic, 1,         String, IMG_ATTR_CH1_CAMERA_FILE},
    {"Channel2",            port1Section,     basic, 1,         String, IMG_ATTR_CH2_CAMERA_FILE},
    {"Channel3",            port1Section,     basic, 1,         String, IMG_ATTR_CH3_CAMERA_FILE},
    {"DefaultChannel",      port1Section,     basic, 1,         U32,    IMG_ATTR_CHANNEL},
};
// clang-format on

constexpr KeyEntry number(const char* keyword, const char* initial, const char* section = interfaceSection)
{
    return {keyword, section, full, 0, U32, unbound, initial};
}

constexpr KeyEntry text(const char* keyword, const char* initial)
{
    return {keyword, interfaceSection, full, 0, String, unbound, initial};
}

// clang-format off
constexpr KeyEntry legacyKeys[] = {
    number("Type", "1", headerSection),
    number("Version", "10", headerSection),
    text("InterfaceName", ""),
    number("InterfaceTypeEx", "1"),
    text("Camera0", "rs170.qcf"),
    text("Camera1", "rs170.qcf"),
    text("Camera2", "rs170.qcf"),
    text("Camera3", "rs170.qcf"),
    number("SlaveAcqMode", "0"),
    number("CSYNCLinePolarity", "0"),
    number("HSYNCLinePolarity", "0"),
    number("VSYNCLinePolarity", "0"),
    number("PCLKLinePolarity", "1"),
    number("HorzCounter", "2"),
    number("CaptureStrobe", "0"),
    number("ClockInputSelect", "0"),
    number("ClockOutputDisable", "1"),
    number("CSYNCOutputDisable", "0"),
    number("VSYNCOutputDisable", "0"),
    number("HSYNCOutputDisable", "0"),
    number("ResetLockLoss", "1"),
    number("PhaseCompInput", "1"),
    number("PhaseLimit", "0"),
    number("PhaseLockCount", "4"),
    number("PixelClockMask", "0"),
    number("LockOverride", "1"),
    number("PixelClockSelect", "1"),
    number("PhaseLockLineCount", "24"),
    number("LUT", "0"),
    number("BinaryThreshold", "128"),
    number("CSYNCSignalSource", "4"),
    number("SYNCSelect", "0"),
    number("PCLKSelect", "0"),
    number("CSYNCSelect", "0"),
    number("SYNCDetectSelect", "0"),
    number("SerialNumber", "0"),
    number("FrameTimeOut", "120"),
    number("Scale", "0"),
    number("TamberMode", "0"),
    number("CSyncDirection", "1"),
    number("BinaryThresholdHigh", "255"),
    number("FreeRunGenlock", "0"),
    number("DefaultChannel", "0"),
};
// clang-format on

} // namespace

constinit const std::span<const KeyEntry> interfaceFileKeys = currentKeys;
constinit const std::span<const KeyEntry> legacyInterfaceFileKeys = legacyKeys;
