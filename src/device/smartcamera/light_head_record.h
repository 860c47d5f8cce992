// A light head as applications and files hand it in. The record is packed, so nothing may refer to its numbers.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "device/smartcamera/light_head.h"
#include "grabix/tools.h"

using LightHeadRecord = GrabixLightHeadConfiguration;

// The head's name: its four parts and who signed it. Empty when a part is missing.
std::string makeFullKey(const LightHeadRecord& record);

// Of a payload only the check sum counts here.
bool isUsable(const LightHeadRecord& record);

// "(x, y)" again and again. Empty when an item is damaged, or there are more than a record can hold.
std::vector<LightHeadConfiguration::Point> parseCurvePoints(std::string_view text);

// Whatever the record holds; none when it is damaged. The two above expect texts that end.
std::optional<LightHeadConfiguration> decodeLightHead(const LightHeadRecord& record);
