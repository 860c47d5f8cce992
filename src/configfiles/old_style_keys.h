// The keys of old-style camera files, in the order in which they are applied and written. Each file contains the keys
// of all three models. A model ignores the keys that only the others use, but keeps them in the file.
#pragma once

#include <span>

#include "attributes/registry.h"
#include "camerafile/description/attribute_binder.h"

inline constexpr const char* cameraSection = "[CAMERA_DATA]";

struct ModelKeyEntry {
    const char* section;
    const char* keyword;
    AttributeValueType type;
    Models boundOn = 0; // the models that use the attribute; on the others, the value is only kept in the file
    u32 attribute = 0;
    camerafile::AttributeAdaptors::Adaptor adaptor{};
};

extern const std::span<const ModelKeyEntry> oldStyleCameraFileKeys;
