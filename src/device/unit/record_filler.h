// Copies attributes of a unit into a record for the kernel driver. An attribute that the model lacks leaves the
// record's default and is no error.
#pragma once

#include "attributes/attribute.h"

class RecordFiller {
public:
    RecordFiller(const AttributeOwner& unit, Status& status) : unit_(unit), status_(status) {}

    void number(u32& field, u32 id)
    {
        if (const Attribute* attribute = unit_.getAttribute(id))
            field = attribute->getType() == AttributeValueType::Bool ? unit_.getAttributeBool32(id, status_).value
                                                                     : unit_.getAttributeU32(id, status_);
    }

    template <class Field>
    void truth(Field& field, u32 id)
    {
        u32 value = field;
        number(value, id);
        field = value != 0;
    }

private:
    const AttributeOwner& unit_;
    Status& status_;
};
