// The keys of an old-style camera file, in the order in which they are applied and written. A file holds those of all
// three models, whose front ends differ; a key that a model has no use for stays in the file.
#pragma once

#include <span>

#include "attributes/registry.h"
#include "camerafile/description/attribute_binder.h"

inline constexpr const char* cameraSection = "[CAMERA_DATA]";

struct ModelKeyEntry {
    const char* section;
    const char* keyword;
    AttributeValueType type;
    Models boundOn = 0;
    u32 attribute = 0;
    camerafile::AttributeAdaptors::Adaptor adaptor{};
};

extern const std::span<const ModelKeyEntry> OldStyleCameraFileKeyTable;
