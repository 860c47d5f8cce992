// The rows of the table of unit attributes. Each subject has a function and a file. The order of the rows doesn't
// matter.
#pragma once

#include <vector>

#include "attributes/managers.h"
#include "attributes/registry.h"

using AttributeRows = std::vector<AttributeRegistryRecord>;

// For settings that the hardware can't change. Any value can be stored, but the unit can acquire only with this one.
template <class T>
auto only(T value, i32 error = GRABIX_ERROR_ATTRIBUTE_NOT_SETTABLE)
{
    return Simple(value, EqualTo(value, error));
}
inline auto only(bool value, i32 error = GRABIX_ERROR_ATTRIBUTE_NOT_SETTABLE)
{
    return only(Bool32(value), error);
}
inline auto onlyTrue(i32 error) // 1, or any other number that means true
{
    return Simple(true, MinimumBound(Bool32(true), error));
}

AttributeRows invalidAttributeRows();
AttributeRows memoryAndPixelFormatRows();
AttributeRows windowDimensionRows();
AttributeRows colorFrontEndRows();
AttributeRows colorProcessingRows();
AttributeRows imageTypeRows();
AttributeRows acquisitionProgressRows();
AttributeRows videoDecoderRows();
AttributeRows referenceLevelRows();
AttributeRows componentRows();
AttributeRows imageRectangleRows();
AttributeRows tapGeometryRows();
AttributeRows lookupTableRows();
AttributeRows analogSyncRows();
AttributeRows serialAndBufferRows();
AttributeRows cameraControlLineRows();
AttributeRows digitalInterfaceRows();
AttributeRows encoderRows();
AttributeRows thirdGenOptionRows();
AttributeRows patternGenerationRows();
AttributeRows smartCameraSensorRows();
AttributeRows smartCameraLightingRows();
AttributeRows cameraFileRows();
AttributeRows thirdGenGeometryRows();
AttributeRows thirdGenAcquisitionRows();
