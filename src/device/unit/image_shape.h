// What an image object must be like to take a unit's pixels.
#pragma once

#include "attributes/attribute_owner.h"
#include "grabix/attributes.h"
#include "runtime/image_objects.h"

// No type of image has pixels of three bytes, or of five to seven: GRABIX_ERROR_BUFFER_TOO_SMALL.
inline ImageShape shapeFor(const AttributeOwner& unit, const Rect& area, Status& status)
{
    const ImageShape shape{area.width, area.height, unit.getAttributeU32(IMG_ATTR_IMAGE_TYPE, status),
                           unit.getAttributeU32(IMG_ATTR_BITS_PER_COMPONENT, status)};
    if (unit.getAttributeU32(IMG_ATTR_BYTESPERPIXEL, status) != pixelSizeOf(shape.type))
        status.fail(GRABIX_ERROR_BUFFER_TOO_SMALL);
    return shape;
}
