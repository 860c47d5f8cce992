// The light heads that an interface knows: a key-store file beside its interface file, with a section for each.
#pragma once

#include <optional>
#include <string>

#include "grabix/tools.h"

// The entry whose full key is the head's name, in any case; of several the newest that is usable. None when the file
// is missing or damaged, or has no such entry.
std::optional<GrabixLightHeadConfiguration> findLightHead(const std::string& interfaceName, const std::string& head);
