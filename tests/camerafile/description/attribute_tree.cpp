#include "camerafile/description/attribute_tree.h"

#include <gtest/gtest.h>

using namespace camerafile;

namespace {

// The tree contains the attributes Mode, with a Gain under each of its values, and Exposure. The Gain under the value
// High was created first.
class AttributeTree : public testing::Test {
protected:
    AttributeTree()
    {
        highGain.current = 1;
        lowGain.current = 2;
        tree.connect(mode.getId(), lowGain.getId(), low, status);
        tree.connect(mode.getId(), highGain.getId(), high, status);
        mode.current = "LOW";
    }
    ~AttributeTree() override { EXPECT_EQ(status.code(), 0); }

    std::string active()
    {
        std::string names;
        for (const CameraActionList* list : tree.getActiveLists()) names += list->name + " ";
        return names;
    }

    Status status;
    CameraAttributeTree tree;
    CameraAttributeNumeric& highGain = tree.createNumeric("gain");
    CameraAttributeNumeric& lowGain = tree.createNumeric("Gain");
    CameraAttributeString& mode = tree.createString("Mode");
    CameraAttributeNumeric& exposure = tree.createNumeric("Exposure");
    const u32 low = mode.createValue("Low").getId();
    const u32 high = mode.createValue("High").getId();
};

} // namespace

TEST_F(AttributeTree, ActivatesOnlyAttributesUnderCurrentValues)
{
    const struct {
        std::string current, active;
        u32 gain;
    } cases[] = {
        {"low", "Mode Low Gain Exposure ", 2},
        {"High", "Mode High gain Exposure ", 1},
        {"Neither", "Mode Exposure ", 1},
    };
    for (const auto& c : cases) {
        mode.current = c.current;
        EXPECT_EQ(active(), c.active);
        EXPECT_EQ(tree.getInteger("GAIN", status), c.gain);
    }
}

TEST_F(AttributeTree, RejectsLinksThatWouldBreakTheTree)
{
    const u32 links[][3] = {
        {exposure.getId(), lowGain.getId(), high}, // a second parent
        {mode.getId(), mode.getId(), low},
        {lowGain.getId(), mode.getId(), low},
        {mode.getId(), exposure.getId(), 1},
        {1, exposure.getId(), low},
        {mode.getId(), high, low},
    };
    for (const auto& [parent, child, value] : links) {
        Status refused;
        tree.connect(parent, child, value, refused);
        EXPECT_EQ(refused.code(), GRABIX_ERROR_BAD_CAMERA_ATTRIBUTE);
        EXPECT_EQ(active(), "Mode Low Gain Exposure ");
    }
}

TEST_F(AttributeTree, CopiesAndDeletesAttributesWithTheirDependents)
{
    const u32 modeId = mode.getId(), gainId = highGain.getId();
    tree.deleteAttribute(tree.copyAttribute(gainId, status), status);
    const u32 copy = tree.copyAttribute(modeId, status);
    EXPECT_EQ(active(), "Mode Low Gain Exposure Mode Low Gain ");
    tree.deleteAttribute(lowGain.getId(), status);
    EXPECT_EQ(active(), "Mode Low Exposure Mode Low Gain ");
    tree.deleteAttribute(modeId, status);
    for (const u32 id : {modeId, gainId, high}) EXPECT_EQ(tree.findAttributeOrValue(id), nullptr);
    EXPECT_EQ(tree.getChildren(copy, "high", status).size(), 1);

    tree.copyFrom(tree);
    EXPECT_EQ(active(), "Exposure Mode Low Gain ");
    EXPECT_EQ(tree.findAttributeOrValue(copy), nullptr);
}

TEST_F(AttributeTree, SupportsDeepNestingWithoutAStackOverflow)
{
    constexpr u32 depth = 100000;
    u32 top = exposure.getId();
    for (u32 i = 0; i < depth; ++i) {
        CameraAttributeString& parent = tree.createString("");
        tree.connect(parent.getId(), top, parent.createValue("").getId(), status);
        top = parent.getId();
    }
    EXPECT_EQ(CameraAttributeTree(tree).getActiveLists().size(), 3 + 2 * depth + 1);
    tree.deleteAttribute(top, status);
    EXPECT_EQ(active(), "Mode Low Gain ");
}
