#include "attributes/attribute_ids.h"

#include <gtest/gtest.h>

#include "tests/support/fake_unit.h"

TEST(AttributeIds, ListThoseOfTheBoardBeforeThoseOfTheUnit)
{
    const FakeUnit board{attributeWith(8, Simple(true)), attributeWith(7, Simple(0.0))},
        unit{attributeWith(1, Simple(1u))};
    EXPECT_EQ(getKeys(board, unit, nullptr, 100), 3);
    const u32 expected[] = {7, 8, 1};
    for (const u32 capacity : {0, 1, 2, 3, 4}) {
        AttributeKey keys[5] = {};
        EXPECT_EQ(getKeys(board, unit, keys, capacity), 3);
        for (u32 i = 0; i < 5; ++i) EXPECT_EQ(keys[i].id, i < std::min(capacity, 3u) ? expected[i] : 0) << capacity;
    }
    EXPECT_EQ(listIdsAndTypes(board, true)[1].type, AttributeValueType::U32);
    EXPECT_EQ(listIdsAndTypes(board, false)[1].type, AttributeValueType::Bool);
}

TEST(AttributeIds, CanBeFilteredByModelAndCategory)
{
    const AttributeRegistryRecord table[] = {
        attribute({3, ""}, "", 1, always, always, {on(Tavik | Rusel, Simple(1u))}),
        attribute({2, ""}, "", 2, always, always, {on(Rusel, Simple(1u)), on(Sorvik, Simple(2u))}),
        unusedAttribute({1, ""}, ""),
    };
    const struct {
        Models models;
        u32 categories;
        AttributeIds ids;
    } cases[] = {{Tavik, 15, {3}},    {Rusel, 15, {2, 3}}, {Rusel, 2, {2}}, {Tavik | Sorvik, 15, {2, 3}},
                 {allModels, 12, {}}, {allModels, 0, {}}};
    for (const auto& c : cases) EXPECT_EQ(collectAttributeIds(table, c.models, c.categories), c.ids);
}

TEST(AttributeIds, OmitOrAddSomeForTheGraphicalEnvironment)
{
    const AttributeIds smartCamera = collectSorvikFilteredIds(), frameGrabbers = collectFrameGrabberFilteredIds();
    EXPECT_TRUE(smartCamera.contains(IMG_ATTR_LUT) && frameGrabbers.contains(IMG_ATTR_LUT));
    EXPECT_FALSE(smartCamera.contains(IMG_ATTR_CHANNEL) || smartCamera.contains(IMG_ATTR_LINE_COUNT));
    EXPECT_TRUE(frameGrabbers.contains(IMG_ATTR_LINE_COUNT));
}
