// Builds the table of unit attributes from the rows of all subjects.
#include <iterator>

#include "registry/rows/unit_rows.h"

std::span<const AttributeRegistryRecord> acqUnitAttributeRegistry()
{
    static const AttributeRows& registry = *[] {
        auto* all = new AttributeRows;
        for (const auto makeRows : {invalidAttributeRows,    memoryAndPixelFormatRows, windowDimensionRows,
                                    colorFrontEndRows,       colorProcessingRows,      imageTypeRows,
                                    acquisitionProgressRows, videoDecoderRows,         referenceLevelRows,
                                    componentRows,           imageRectangleRows,       tapGeometryRows,
                                    lookupTableRows,         analogSyncRows,           serialAndBufferRows,
                                    cameraControlLineRows,   digitalInterfaceRows,     encoderRows,
                                    thirdGenOptionRows,      patternGenerationRows,    smartCameraSensorRows,
                                    smartCameraLightingRows, cameraFileRows,           thirdGenGeometryRows,
                                    thirdGenAcquisitionRows}) {
            AttributeRows rows = makeRows();
            all->insert(all->end(), std::make_move_iterator(rows.begin()), std::make_move_iterator(rows.end()));
        }
        return all;
    }();
    return registry;
}
