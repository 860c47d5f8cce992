// Functions for the record that describes a light head. It comes from an application or a light-head file. Don't use
// references to its numbers, because the record is packed, so they may be misaligned.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "device/smartcamera/light_head.h"
#include "grabix/tools.h"

using LightHeadRecord = GrabixLightHeadConfiguration;

// Returns the name of the light head, which consists of its four parts and the signer, if there is one. Returns an
// empty string if one of the four parts is missing.
std::string makeFullKey(const LightHeadRecord& record);

// Whether the record contains limits.
//
// Compatibility: if the record has a payload, only the checksum of the payload is checked.
bool isUsable(const LightHeadRecord& record);

// Parses a text of the form "(x, y)(x, y)...". Returns no points if one of them is invalid, or if there are more than a
// record can hold.
std::vector<LightHeadConfiguration::Point> parseCurvePoints(std::string_view text);

// Returns the name and the limits of the light head, or nothing if the record is invalid. This also checks that all
// texts end with a zero, which makeFullKey() and isUsable() rely on.
std::optional<LightHeadConfiguration> decodeLightHead(const LightHeadRecord& record);
