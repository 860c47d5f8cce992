/*
 * Turns an attribute into a yes or no, whether it's stored as a number or a flag.
 */
#include "device/chips/register_image.h"

#include "attributes/attribute.h"

bool ChipSettings::isSet(u32 id) const
{
    const Attribute* const attribute = unit_.getAttribute(id);
    const bool isNumber = attribute && attribute->getType() == AttributeValueType::U32;
    return isNumber ? number(id) != 0 : bool{unit_.getAttributeBool32(id, status_)};
}
