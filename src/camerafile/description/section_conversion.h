// A camera file that was written for one model of board serves its successors too: a section is copied under their key,
// without what they lack, and with the few values changed that they need to acquire the same image.
#pragma once

#include "attributes/attribute_ids.h"
#include "camerafile/description/interface_info.h"

namespace camerafile {

InterfaceTypeKey keyOfModel(Models model); // of one frame grabber

// The ids of all attributes that a type of board and its units have.
using TargetAttributeList = AttributeIds;
TargetAttributeList listInterfaceTypeAttributes(const InterfaceTypeKey& to, Status& status);

bool canConvertInterfaceInfo(const InterfaceTypeKey& from, const InterfaceTypeKey& to, const InterfaceInfo& section,
                             const TargetAttributeList& attributes);

// For what canConvertInterfaceInfo accepts. An error comes with an empty section.
InterfaceInfo convertInterfaceInfo(const InterfaceTypeKey& from, const InterfaceTypeKey& to,
                                   const InterfaceInfo& section, const TargetAttributeList& attributes, Status& status);

// The IMG_ATTR_BIT_MAPPING that older boards chose by the name of their bitstream.
u32 bitMappingOfBitstream(std::string_view name);

} // namespace camerafile
