#include "camerafile/description/action_list.h"

#include <gtest/gtest.h>

#include "grabix/attributes.h"

using namespace camerafile;

namespace {

constexpr InterfaceTypeKey kimro{0x6019, 0xFFFF}, mivra{0x6021, 0xFFFF}, nusto{0x6022, 0xFFFF}, any{0xFFFF, 0};

InterfaceInfo& addAction(CameraActionList& list, InterfaceTypeKey key, u32 attribute, AttributeValue value)
{
    InterfaceInfo& settings = list.createAction<CameraActionInterface>().settings;
    settings.key = key;
    settings.setValue(attribute, value);
    return settings;
}

const InterfaceInfo& settingsAt(const CameraActionList& list, std::size_t index)
{
    return std::get<CameraActionInterface>(list.actions.at(index)).settings;
}

u32 valueAt(const CameraActionList& list, std::size_t index, u32 attribute)
{
    Status absent;
    return settingsAt(list, index).getValue<u32>(attribute, absent);
}

} // namespace

TEST(ActionLists, KeepTheirIdsAndGiveNewOnesToCopies)
{
    CameraActionList list("a");
    std::vector<u32> ids;
    for (int i = 0; i < 10; ++i) {
        ids.push_back(list.createAction<CameraActionClock>().getId());
        ids.push_back(list.createAction<CameraActionInterface>().getId());
        ids.push_back(list.createAction<CameraActionPG>().getId());
        ids.push_back(list.createAction<CameraActionSerial>().getId());
    }
    const CameraActionList copy = list;
    EXPECT_NE(copy.getId(), list.getId());
    for (std::size_t i = 0; i < ids.size(); ++i) {
        EXPECT_EQ(list.getActionIndex(ids[i]), i);
        EXPECT_EQ(copy.getActionIndex(ids[i]), -1);
    }
}

TEST(ActionLists, MoveAnActionInFrontOfAnother)
{
    const struct {
        u32 from, to;
        std::string order;
        i32 error = 0;
    } cases[] = {{0, 0, "ABC"}, {0, 2, "BAC"}, {0, 3, "BCA"}, {2, 0, "CAB"}, {0, 4, "ABC", GRABIX_ERROR_NULL_POINTER}};
    for (const auto& c : cases) {
        CameraActionList list("a");
        for (const char* text : {"A", "B", "C"}) list.createAction<CameraActionSerial>().commandText = text;
        const u32 id = getId(list.actions[c.from]);
        Status status;
        list.moveAction(id, c.to, status);
        std::string order;
        for (const CameraAction& action : list.actions) order += *std::get<CameraActionSerial>(action).commandText;
        EXPECT_EQ(order, c.order);
        EXPECT_EQ(status.code(), c.error);
        EXPECT_EQ(list.findAction(id) == nullptr, status.ok());
    }
}

TEST(ActionLists, MergeInterfaceActionsIntoOneForEachSection)
{
    InterfaceInfo first(kimro), second(nusto), third(any);
    first.setValueU32(IMG_ATTR_BITSPERPIXEL, 10);
    second.setValueU32(IMG_ATTR_BITSPERPIXEL, 12);

    CameraActionList list("a");
    addAction(list, {}, IMG_ATTR_LUT, 1u).tapCodes = {tapNormal};
    addAction(list, nusto, IMG_ATTR_LUT, 2u);
    list.createAction<CameraActionClock>();
    addAction(list, {}, IMG_ATTR_LUT, 3u).tapCodes = {tapHalfLeft, tapHalfRight};
    addAction(list, nusto, IMG_ATTR_CONFIG_DELAY, 4u);
    CameraActionList withoutSections = list;

    const InterfaceInfo* sections[] = {&first, &second, &third};
    list.resolveInterfaceActions(sections);
    ASSERT_EQ(list.actions.size(), 4);
    EXPECT_TRUE(std::holds_alternative<CameraActionClock>(list.actions[1]));
    const struct {
        std::size_t index;
        InterfaceTypeKey key;
        u32 lut, delay, depth;
    } expected[] = {{0, nusto, 2, 4, 0}, {2, kimro, 1, 0, 10}, {3, any, 1, 0, 0}};
    for (const auto& e : expected) {
        SCOPED_TRACE(e.index);
        EXPECT_EQ(settingsAt(list, e.index).key, e.key);
        EXPECT_EQ(settingsAt(list, e.index).countTaps(), 2);
        EXPECT_EQ(valueAt(list, e.index, IMG_ATTR_LUT), e.lut);
        EXPECT_EQ(valueAt(list, e.index, IMG_ATTR_CONFIG_DELAY), e.delay);
        EXPECT_EQ(valueAt(list, e.index, IMG_ATTR_BITSPERPIXEL), e.depth);
    }

    withoutSections.resolveInterfaceActions({});
    EXPECT_EQ(withoutSections.actions.size(), 2);
}

TEST(ActionLists, ConvertInterfaceActionsOnlyOnce)
{
    Status status;
    const TargetAttributeList attributes = listInterfaceTypeAttributes(kimro, status);
    CameraActionList list("a");
    EXPECT_TRUE(list.canConvertInterfaceActions(mivra, kimro, attributes));
    addAction(list, mivra, IMG_ATTR_LUT, 2u); // a Kimro board has no such table
    addAction(list, mivra, IMG_ATTR_CL_MEDIUM_CONFIGURATION, Bool32(1u));
    EXPECT_FALSE(list.canConvertInterfaceActions(mivra, kimro, attributes));

    for (int time = 0; time < 2; ++time) list.convertInterfaceActions(mivra, kimro, attributes, status);
    EXPECT_EQ(status.code(), 0);
    ASSERT_EQ(list.actions.size(), 3);
    EXPECT_EQ(valueAt(list, 0, IMG_ATTR_LUT), 2);
    EXPECT_EQ(settingsAt(list, 2).key, kimro);
    EXPECT_EQ(valueAt(list, 2, IMG_ATTR_LUT), 0);
    EXPECT_TRUE(list.canConvertInterfaceActions(mivra, kimro, attributes));
}
