#include "attributes/attribute_owner.h"

#include <algorithm>

#include "attributes/attribute.h"
#include "attributes/registry.h"

AttributeOwner::~AttributeOwner() = default;

Attribute* AttributeOwner::getAttribute(u32 id) const
{
    const auto found = std::lower_bound(attributes_.begin(), attributes_.end(), id,
                                        [](const auto& entry, u32 wanted) { return entry.first < wanted; });
    return found != attributes_.end() && found->first == id ? found->second.get() : nullptr;
}

void AttributeOwner::buildAttributes(std::span<const AttributeRegistryRecord> registry, u32 column, Status& status)
{
    if (status.failed()) return;
    try {
        for (const AttributeRegistryRecord& record : registry)
            if (const auto& prototype = record.perModel[column])
                attributes_.emplace_back(record.description.id, prototype->clone(*this));
        std::sort(attributes_.begin(), attributes_.end());
    } catch (const std::bad_alloc&) {
        attributes_.clear();
        status.fail(GRABIX_ERROR_OUT_OF_MEMORY);
    }
}

void AttributeOwner::destroyAttributes()
{
    attributes_.clear();
}

void AttributeOwner::prepareAllForAcquisition(Status& status)
{
    for (const auto& [id, attribute] : attributes_) {
        if (status.failed()) return;
        attribute->prepareForAcquisition(status);
    }
}

template <class T>
T AttributeOwner::attributeOrZero(u32 id) const
{
    Status own;
    return getAttributeValue<T>(*this, id, own);
}
template u32 AttributeOwner::attributeOrZero(u32) const;
template double AttributeOwner::attributeOrZero(u32) const;
template Bool32 AttributeOwner::attributeOrZero(u32) const;
template Rect AttributeOwner::attributeOrZero(u32) const;
template std::string AttributeOwner::attributeOrZero(u32) const;
template u64 AttributeOwner::attributeOrZero(u32) const;

// clang-format off
u32 AttributeOwner::getAttributeU32(u32 id, Status& status) const { return getAttributeValue<u32>(*this, id, status); }
double AttributeOwner::getAttributeDouble(u32 id, Status& status) const { return getAttributeValue<double>(*this, id, status); }
Bool32 AttributeOwner::getAttributeBool32(u32 id, Status& status) const { return getAttributeValue<Bool32>(*this, id, status); }
Rect AttributeOwner::getAttributeRect(u32 id, Status& status) const { return getAttributeValue<Rect>(*this, id, status); }
std::string AttributeOwner::getAttributeString(u32 id, Status& status) const { return getAttributeValue<std::string>(*this, id, status); }
u64 AttributeOwner::getAttributeU64(u32 id, Status& status) const { return getAttributeValue<u64>(*this, id, status); }
LinesVector AttributeOwner::getAttributeMaxLinesVector(u32 id, Status& status) const { return getAttributeValue<LinesVector>(*this, id, status); }
WaveformVector AttributeOwner::getAttributePGWaveformVector(u32 id, Status& status) const { return getAttributeValue<WaveformVector>(*this, id, status); }

void AttributeOwner::setAttributeU32(u32 id, u32 value, Status& status) { setAttributeValue(*this, id, value, status); }
void AttributeOwner::setAttributeDouble(u32 id, double value, Status& status) { setAttributeValue(*this, id, value, status); }
void AttributeOwner::setAttributeBool32(u32 id, Bool32 value, Status& status) { setAttributeValue(*this, id, value, status); }
void AttributeOwner::setAttributeRect(u32 id, const Rect& value, Status& status) { setAttributeValue(*this, id, value, status); }
void AttributeOwner::setAttributeString(u32 id, const std::string& value, Status& status) { setAttributeValue(*this, id, value, status); }
void AttributeOwner::setAttributeU64(u32 id, u64 value, Status& status) { setAttributeValue(*this, id, value, status); }
// clang-format on
