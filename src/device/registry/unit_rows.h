// The rows of the unit attributes, a function and a file for each family. Their order is free.
#pragma once

#include <vector>

#include "attributes/managers.h"
#include "attributes/registry.h"

using AttributeRows = std::vector<AttributeRegistryRecord>;

AttributeRows invalidAttributeRows();
AttributeRows memoryAndPixelFormatRows();
AttributeRows windowDimensionRows();
AttributeRows colourFrontEndRows();
AttributeRows colourProcessingRows();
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
