#include "attributes/attribute_ids.h"

#include <algorithm>

std::vector<AttributeKey> listIdsAndTypes(const AttributeOwner& owner, bool reportBool32AsU32)
{
    std::vector<AttributeKey> keys;
    for (const auto& [id, attribute] : owner.attributes()) {
        const AttributeValueType type = attribute->getType();
        const bool asU32 = reportBool32AsU32 && type == AttributeValueType::Bool;
        keys.push_back({asU32 ? AttributeValueType::U32 : type, id});
    }
    return keys;
}

u32 getKeys(const AttributeOwner& board, const AttributeOwner& unit, AttributeKey* keys, u32 capacity)
{
    std::vector<AttributeKey> all = listIdsAndTypes(board, true);
    const std::vector<AttributeKey> ofUnit = listIdsAndTypes(unit, true);
    all.insert(all.end(), ofUnit.begin(), ofUnit.end());
    if (keys) std::copy_n(all.begin(), std::min<std::size_t>(capacity, all.size()), keys);
    return static_cast<u32>(all.size());
}

AttributeIds collectAttributeIds(std::span<const AttributeRegistryRecord> registry, Models models, u32 categories)
{
    AttributeIds ids;
    for (const AttributeRegistryRecord& record : registry)
        for (u32 column = 0; column < record.perModel.size(); ++column)
            if (models >> column & 1 && record.perModel[column] && record.description.category & categories)
                ids.insert(record.description.id);
    return ids;
}

AttributeIds collectAvailableAttributeIds(Models models, u32 categories)
{
    AttributeIds ids = collectAttributeIds(boardAttributeRegistry(), models, categories);
    ids.merge(collectAttributeIds(acqUnitAttributeRegistry(), models, categories));
    return ids;
}

AttributeIds collectSorvikFilteredIds()
{
    AttributeIds ids = collectAvailableAttributeIds(Sorvik, allCategories);
    for (const u32 hidden :
         {IMG_ATTR_COLOR_MODE, IMG_ATTR_ACQUIRE_FIELD, IMG_ATTR_CURRENT_PORT_NUM, IMG_ATTR_COLOR_IMAGE_REP,
          IMG_ATTR_HASRAM, IMG_ATTR_RAMSIZE, IMG_ATTR_PCLK_DETECT, IMG_ATTR_HSCALE, IMG_ATTR_VSCALE,
          IMG_ATTR_FRAME_FIELD_USER_ONLY, IMG_ATTR_CHANNEL, IMG_ATTR_NUM_CHANNELS, IMG_ATTR_NUM_PORTS})
        ids.erase(hidden);
    return ids;
}

AttributeIds collectFrameGrabberFilteredIds()
{
    AttributeIds ids = collectAvailableAttributeIds(allModels & ~Sorvik, allCategories);
    // Compatibility: no model has these attributes, but the graphical environment offers them anyway.
    ids.insert({IMG_ATTR_LINE_COUNT, IMG_ATTR_COLOR_AVG_COUNT, IMG_ATTR_COLOR_SW_CHROMA_FILTER,
                IMG_ATTR_COLOR_NTSC_SETUP_VALUE, IMG_ATTR_COLOR_SW_POST_GAIN});
    return ids;
}
