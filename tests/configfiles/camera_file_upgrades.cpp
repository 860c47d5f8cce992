#include "configfiles/camera_file_upgrades.h"

#include <numeric>

#include <gtest/gtest.h>

#include "attributes/registry.h"

using namespace camerafile;

namespace {

using Values = std::vector<std::pair<u32, AttributeValue>>;

CameraFileDocument documentOf(double version, Models model, const Values& values, u32 taps = 0)
{
    CameraFileDocument document(version);
    InterfaceInfo& section = document.sections.emplace_back(keyOfModel(model));
    for (const auto& [id, value] : values) section.setValue(id, value);
    std::fill_n(section.tapCodes.begin(), taps, taps == 1 ? tapNormal : tapAdjacent);
    return document;
}

i32 upgrade(CameraFileDocument& document)
{
    Status status;
    upgradeCameraFile(document, status);
    return status.code();
}

LinesVector linesWith(std::initializer_list<std::pair<u32, u32>> changes)
{
    LinesVector lines;
    std::iota(lines.begin(), lines.end(), 0);
    for (const auto& [place, line] : changes) lines[place] = line;
    return lines;
}

constexpr u32 bits = IMG_ATTR_BITSPERPIXEL, lines = IMG_ATTR_DATALINES, bitstream = IMG_ATTR_ACQUISITION_BITSTREAM,
              mapping = IMG_ATTR_BIT_MAPPING, high = IMG_ATTR_BIN_THRESHOLD_HIGH, lane0 = IMG_ATTR_TAP_0_FIRST_DATALANE,
              lane1 = IMG_ATTR_TAP_1_FIRST_DATALANE;
constexpr Bool32 yes(true), no(false);

} // namespace

TEST(CameraFileUpgrades, ChangeOnlyTheValuesOfOlderVersions)
{
    const struct {
        double version;
        Models model;
        Values before, after;
    } cases[] = {
        {4.1,
         Jalvo,
         {{bits, 24u}, {high, 200u}},
         {{bits, 32u},
          {high, 8u},
          {IMG_ATTR_SWAP_RGB, yes},
          {IMG_ATTR_NUM_COMPONENTS, 3u},
          {IMG_ATTR_PHANTOM_COMPONENTS, 1u}}},
        {5.0, Jalvo, {{bits, 24u}}, {{bits, 24u}}},
        {4.1, Jalvo, {{bits, 40u}, {high, 0xFFFFFFFFu}}, {{high, 0xFFFFFFFFu}, {IMG_ATTR_NUM_COMPONENTS, 1u}}},
        {4.1, Jalvo, {{bits, 8u}, {lines, linesWith({{10, 1}})}}, {{lines, linesWith({{10, 9}})}}},
        {4.1, Jalvo, {{bits, 12u}, {lines, linesWith({{13, 2}})}}, {{lines, linesWith({})}}},
        {4.1,
         Jalvo,
         {{bits, 8u}, {IMG_ATTR_CAMERATYPE, 5u}, {IMG_ATTR_HIGH_TRUE_PCLK, no}},
         {{IMG_ATTR_LINESCAN, yes}, {IMG_ATTR_HIGH_TRUE_PCLK, no}}},
        {4.1, Mivra, {{bits, 8u}, {IMG_ATTR_HIGH_TRUE_PCLK, no}}, {{IMG_ATTR_HIGH_TRUE_PCLK, yes}}},
        {6.4, Pexul, {{bitstream, "Full_alt1.dat"}}, {{mapping, 1u}, {bitstream, "Class07.dat"}}},
        {6.4, Pexul, {{mapping, 1u}}, {{mapping, 1u}, {bitstream, "Class07.dat"}}},
        {6.63,
         Rusel,
         {{IMG_ATTR_BAYER_PATTERN, 2u}},
         {{IMG_ATTR_BAYER_PATTERN, 0xFFFFFFFFu}, {IMG_ATTR_BAYER_RED_GAIN, 1.0}}},
        {6.64, Rusel, {{IMG_ATTR_BAYER_PATTERN, 2u}}, {{IMG_ATTR_BAYER_PATTERN, 2u}}},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(&each - cases);
        CameraFileDocument document = documentOf(each.version, each.model, each.before);
        EXPECT_EQ(upgrade(document), 0);
        EXPECT_EQ(document.version, currentCameraFileVersion);
        EXPECT_EQ(document.sections[0].countTaps(), each.version < 5 ? 1u : 0u);
        for (const auto& [id, value] : each.after) {
            const AttributeBinder* const binder = document.sections[0].findBinder(id);
            EXPECT_TRUE(binder && binder->getValue() == value) << std::hex << id;
        }
    }
}

TEST(CameraFileUpgrades, AddSectionsForLaterModels)
{
    const struct {
        CameraFileDocument document;
        Models served;
    } cases[] = {
        {documentOf(4.0, Jalvo, {{bits, 16u}, {lane0, 0u}}, 1), Jalvo | Hesk},
        {documentOf(4.0, Jalvo, {{bits, 24u}, {lane0, 0u}}, 1), Jalvo},
        {documentOf(4.0, Jalvo, {{bits, 8u}, {lane0, 2u}, {lane1, 1u}}, 2), Jalvo | Hesk},
        {documentOf(4.0, Jalvo, {{bits, 8u}, {lane0, 2u}, {lane1, 2u}}, 2), Jalvo},
        {documentOf(5.0, Kimro, {{bits, 8u}, {IMG_ATTR_TAP_0_DIRECTION, 1u}}, 1), Kimro | thirdGenGrabbers},
        {documentOf(5.5, Kimro, {{bits, 8u}, {IMG_ATTR_TAP_0_DIRECTION, 1u}}, 1), Kimro | Lobet},
    };
    for (const auto& each : cases) {
        CameraFileDocument document = each.document;
        EXPECT_EQ(upgrade(document), 0);
        Models served = 0;
        for (Models model = Tavik; model < Sorvik; model <<= 1)
            if (document.findInterfaceInfo(keyOfModel(model))) served |= model;
        EXPECT_EQ(served, each.served) << &each - cases;
    }
}

TEST(CameraFileUpgrades, CorrectTheDataLinesOfOneCameraAndRejectMissingValues)
{
    CameraFileDocument known = documentOf(4.1, Jalvo, {{bits, 32u}, {lines, linesWith({{8, 0}, {16, 0}, {31, 0}})}});
    known.manufacturer = "COHU";
    known.model = "dspx-2000";
    CameraFileDocument withoutLines = known;
    withoutLines.sections[0].removeBinder(lines);
    EXPECT_EQ(upgrade(known), 0);
    EXPECT_EQ(*known.sections[0].findValue<LinesVector>(lines), linesWith({{16, 0}}));

    for (CameraFileDocument lacking : {withoutLines, documentOf(4.1, Jalvo, {}), documentOf(6.4, Pexul, {}),
                                       documentOf(4.0, Jalvo, {{bits, 8u}}, 1)})
        EXPECT_EQ(upgrade(lacking), GRABIX_ERROR_INVALID_ATTRIBUTE);
}
