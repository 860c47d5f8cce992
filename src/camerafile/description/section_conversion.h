// Converts sections of camera files, so that a file for one model also works on its successors. The new section is a
// copy with the key of the successor, but without attributes that the successor lacks. A few values are changed, so
// that the successor acquires the same image.
#pragma once

#include "attributes/attribute_ids.h"
#include "camerafile/description/interface_info.h"

namespace camerafile {

InterfaceTypeKey keyOfModel(Models model); // for a single frame grabber, not for a set of models

// The ids of all attributes of a board type and its units.
using TargetAttributeList = AttributeIds;
TargetAttributeList listInterfaceTypeAttributes(const InterfaceTypeKey& to, Status& status);

bool canConvertInterfaceInfo(const InterfaceTypeKey& from, const InterfaceTypeKey& to, const InterfaceInfo& section,
                             const TargetAttributeList& attributes);

// Must only be called if canConvertInterfaceInfo() returns true. Returns an empty section after an error.
InterfaceInfo convertInterfaceInfo(const InterfaceTypeKey& from, const InterfaceTypeKey& to,
                                   const InterfaceInfo& section, const TargetAttributeList& attributes, Status& status);

// Returns the value of IMG_ATTR_BIT_MAPPING that the name of a bitstream stands for. On Nusto, and in older files for
// Pexul, this name selects the mapping.
u32 bitMappingOfBitstream(std::string_view name);

} // namespace camerafile
