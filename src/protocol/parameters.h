// The parameters that kernelGetParameterPath reads. It selects them by their position in this array.
#pragma once

#include <array>

#include "platform/types.h"

inline constexpr std::array parameterNames = {
    "MorloXCV200-32Bit",    "MorloXCV200-16Bit",    "Somav DSP Filter", "Gorup CSC",
    "Mivra Data",           "Path To Camera Files", "Relup LUT",        "Tavik Gain",
    "MorloXC2S200",         "Path To Diagnostics",  "XCS30XL_4 Data",   "MorloXC2S200_03052009",
    "ROICompatibilityMode", "Kimro Data",           "MorloXL4000",
};
inline constexpr i32 cameraFilesParameter = 5, diagnosticsParameter = 9, roiCompatibilityParameter = 12;
