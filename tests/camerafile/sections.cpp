// Tests binders, sections and whole camera files with the units of simulated boards.
#include "device/inventory/board_models.h"
#include "device/inventory/board_reference.h"
#include "simulator/control.h"
#include "tests/camerafile/camera_text.h"

using namespace camerafile;

namespace {

class Unit {
public:
    explicit Unit(u32 typeCode)
    {
        simulator::setBoards({simulator::describeModel(typeCode)});
        open_.emplace(GrabixBoard::openByIndex(0, 0, status));
        EXPECT_EQ(status.code(), 0);
    }
    ~Unit()
    {
        open_.reset();
        GrabixBoard::closeAll();
    }
    operator GrabixAcqUnit&() const { return open_->unit(); }
    GrabixAcqUnit* operator->() const { return &open_->unit(); }

    Status status;

private:
    std::optional<BoardReference> open_;
};

constexpr u32 kimro = 0x6019, lobet = 0x6020, mivra = 0x6021, nusto = 0x6022, opril = 0x6023, pexul = 0x6024;

std::string taps(std::initializer_list<const char*> positions, const char* start = "Left, Top")
{
    std::string text;
    u32 number = 0;
    for (const char* position : positions)
        text += "Tap (" + std::to_string(number++) + ") { Position (" + position + ") Start (" + start + ") } ";
    return text;
}

} // namespace

TEST(AttributeBinder, ParsesAndFormatsItsValue)
{
    const std::tuple<AttributeValue, const char*, const char*> cases[] = {
        {0u, " 12abc", "12"},
        {7u, "0x10", "0"},
        {0u, "-1", "4294967295"},
        {0u, "4294967296", "4294967295"},
        {Bool32(), "2", "2"},
        {u64(), "-1", "18446744073709551615"},
        {0.0, " +.5", "5.00000000000000e-01"},
        {std::string(), "a\"b", "\"a\"b\""},
        {Rect(), "1", ""},
    };
    for (const auto& [value, text, formatted] : cases) {
        AttributeBinder binder(AttributeBinder::unbound, value);
        binder.parseValue(text);
        EXPECT_EQ(binder.formatValue(), formatted);
    }
}

TEST(AttributeBinder, ConvertsValuesWithItsAdaptor)
{
    using namespace AttributeAdaptors;
    Unit unit(nusto);
    AttributeBinder wait(IMG_ATTR_FRAMEWAIT_MSEC, 999u, Add{1});
    wait.apply(unit, unit.status);
    EXPECT_EQ(unit->attributeOrZero<u32>(IMG_ATTR_FRAMEWAIT_MSEC), 1000u);
    unit->setAttributeU32(IMG_ATTR_FRAMEWAIT_MSEC, 5, unit.status);
    wait.transfer(unit, AttributeBinder::Direction::read, unit.status);
    EXPECT_EQ(wait.formatValue(), "4");

    AttributeBinder gain(IMG_ATTR_BAYER_RED_GAIN, 500.0, Multiply{0.001});
    gain.apply(unit, unit.status);
    AttributeBinder(IMG_ATTR_BAYER_RED_GAIN, 1.0, WhiteBlackLevel_RelupE_mV{1}).apply(unit, unit.status);
    EXPECT_EQ(unit->attributeOrZero<double>(IMG_ATTR_BAYER_RED_GAIN), 0.5);
    gain.transfer(unit, AttributeBinder::Direction::read, unit.status);
    EXPECT_EQ(std::get<double>(gain.getValue()), 500);
    EXPECT_EQ(unit.status.code(), 0);
}

TEST(InterfaceInfo, AppliesAllSettingsAndReportsTheFirstError)
{
    Unit unit(nusto);
    InterfaceInfo section;
    section.setValueU32(IMG_ATTR_INTERFACE_TYPE, 1); // an attribute that can't be set
    section.applyToAcqUnit(unit, unit.status);
    EXPECT_EQ(unit.status.code(), 0);

    section.setValueU32(IMG_ATTR_BITSPERPIXEL, 10);
    section.setValueRect(IMG_ATTR_BITSPERPIXEL, {1, 2, 3, 4});
    section.setValueU32(IMG_ATTR_FRAMEWAIT_MSEC, 1234);
    section.applyToAcqUnit(unit, unit.status);
    EXPECT_EQ(unit.status.code(), GRABIX_ERROR_INVALID_ATTRIBUTE);
    EXPECT_EQ(unit->attributeOrZero<u32>(IMG_ATTR_FRAMEWAIT_MSEC), 1234u);
}

TEST(InterfaceInfo, KeepsOnlyTheLastTriggerForEachLineAndAction)
{
    const InterfaceInfo section =
        sectionWith("AcquisitionTriggers { Trigger (External, 0, High, Buffer, 0, Milliseconds)"
                    " Trigger (External, 1, High, BufferList, 0, Milliseconds)"
                    " Trigger (External, 2, High, Buffer, 0, Milliseconds)"
                    " Trigger (External, 1, Low, EndOfAcquisition, 0, Milliseconds) }");
    ASSERT_EQ(section.triggers().size(), 2u);
    EXPECT_EQ(section.triggers()[0].line, 2u);
    EXPECT_EQ(section.triggers()[1].action, TriggerAction::endOfAcquisition);
}

TEST(InterfaceTypeKey, SupportsWildcards)
{
    Status status;
    const InterfaceTypeKey some = parseInterfaceTypeKey("12Xx", status), one = parseInterfaceTypeKey("1234", status);
    EXPECT_EQ(formatInterfaceTypeKey(some, status), "12xx");
    EXPECT_TRUE(some.serves(0x1234) && !some.serves(0x1334) && !one.serves(0x1235));
    EXPECT_TRUE(!some.matches(one) && !one.matches(some) && one.matches({0x1234, 0xFFF0}));
    EXPECT_EQ(status.code(), 0);
    parseInterfaceTypeKey("12a4", status);
    EXPECT_EQ(status.code(), GRABIX_ERROR_CAMERA_FILE_WRONG_INTERFACE);
}

TEST(TapCodes, ConvertToATapLayoutAndBack)
{
    const Rect whole(0, 641, 0, 481);
    const struct {
        std::string statements;
        u32 layout, lastTap;
        Rect lastRect;
        u32 lastLane;
    } cases[] = {
        {taps({"Normal"}), 0, 0, whole, 0},
        {taps({"HalfLeft", "HalfRight"}), 1, 1, {320, 320, 0, 481}, 1},
        {"BitDepth (10) " + taps({"HalfTop", "HalfBottom"}), 2, 1, {0, 641, 240, 240}, 2},
        {taps({"QuadVertical4", "QuadVertical3", "QuadVertical2", "QuadVertical1"}), 1, 3, {480, 160, 0, 481}, 0},
        {taps({"QuadHorizontal2", "QuadHorizontal1", "QuadHorizontal4", "QuadHorizontal3"}),
         2,
         3,
         {0, 641, 360, 120},
         2},
        {taps({"OctHorizontal8", "OctHorizontal7", "OctHorizontal6", "OctHorizontal5", "OctHorizontal4",
               "OctHorizontal3", "OctHorizontal2", "OctHorizontal1"}),
         2,
         7,
         {0, 641, 420, 60},
         0},
        {"BitDepth (12) " + taps({"Adjacent", "Adjacent"}), 3, 1, whole, 2},
        {taps({"Normal", "Normal", "Normal", "Normal"}), 3, 3, whole, 3},
        {taps({"Adjacent", "Adjacent", "Adjacent", "Adjacent"}), 4, 3, {320, 320, 0, 481}, 3},
        {"Interlaced (Yes) { Simultaneous (1, 0) } " + taps({"Normal", "Normal"}), 5, 1, whole, 0},
        {taps({"QuadTopLeft", "QuadTopRight", "QuadBottomLeft", "QuadBottomRight"}), 6, 3, {320, 320, 240, 240}, 3},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.statements);
        Unit unit(nusto);
        const InterfaceInfo section =
            sectionWith("MaxImageSize (641, 481) AcquisitionWindow (0, 0, 64, 64) " + c.statements);
        section.applyToAcqUnit(unit, unit.status);
        EXPECT_EQ(unit->attributeOrZero<u32>(IMG_ATTR_TAP_DEMYSTIFY_TYPE), c.layout);
        EXPECT_EQ(unit->attributeOrZero<Rect>(tapIds[c.lastTap].validRect), c.lastRect);
        EXPECT_EQ(unit->attributeOrZero<u32>(tapIds[c.lastTap].firstDataLane), c.lastLane);

        InterfaceInfo captured;
        captured.captureFromAcqUnit(unit, unit.status);
        EXPECT_EQ(captured.tapCodes, section.tapCodes);
        EXPECT_EQ(captured.stacked, section.stacked);
        EXPECT_EQ(unit.status.code(), 0);
        EXPECT_EQ(written(parsed(written(captured))), written(captured));
    }
}

TEST(TapCodes, UseTheTapsOwnLaneIfNoneWasSet)
{
    Unit unit(nusto);
    InterfaceInfo section, captured;
    section.tapCodes = {tapQuadVertical1, tapQuadVertical1, tapQuadVertical1, tapQuadVertical1};
    for (const TapIds& ids : tapIds) section.setValueU32(ids.firstDataLane, unsetLane);
    section.applyToAcqUnit(unit, unit.status);
    captured.captureFromAcqUnit(unit, unit.status);
    EXPECT_EQ(captured.tapCodes, (std::array<u32, maxTaps>{15, 16, 17, 18}));

    section.tapCodes = {tapAdjacent, tapAdjacent};
    section.setValueU32(IMG_ATTR_BITSPERPIXEL, 10);
    section.applyToAcqUnit(unit, unit.status);
    EXPECT_EQ(unit->attributeOrZero<u32>(IMG_ATTR_TAP_1_FIRST_DATALANE), 2u);
}

TEST(TapCodes, AdaptTapsAndWindowToANewImageSize)
{
    Unit unit(nusto);
    sectionWith("MaxImageSize (1024, 512) AcquisitionWindow (0, 0, 1024, 128) " + taps({"Adjacent", "Adjacent"}))
        .applyToAcqUnit(unit, unit.status);
    sectionWith("MaxImageSize (1024, 256)").applyToAcqUnit(unit, unit.status);
    EXPECT_EQ(unit->attributeOrZero<Rect>(IMG_ATTR_ACQWINDOW_RECT), Rect(0, 1024, 0, 128));
    sectionWith("MaxImageSize (512, 256)").applyToAcqUnit(unit, unit.status);
    EXPECT_EQ(unit->attributeOrZero<Rect>(IMG_ATTR_TAP_1_VALID_RECT), Rect(0, 512, 0, 256));
    EXPECT_EQ(unit->attributeOrZero<Rect>(IMG_ATTR_ACQWINDOW_RECT), Rect(0, 512, 0, 128));
    EXPECT_EQ(unit.status.code(), 0);
}

TEST(SectionConversion, AdaptsSettingsToTheTargetModelOrRejectsThem)
{
    const auto zones = [](const char* counts) {
        const char* const keywords[] = {"NumCameraTaps", "NumCameraXZones", "NumCameraTapsPerXZone", "NumCameraYZones",
                                        "NumCameraTapsPerYZone"};
        std::string text = "NeedYChip (No) NeedZChip (No) TestImageType (None) YZonePixelExtractor (Top) ";
        for (const char* keyword : keywords) text += std::string(keyword) + " (" + *counts++ + ") ";
        return text;
    };
    const std::string inward = "Tap (0) { Position (HalfLeft) Start (Left, Top) } "
                               "Tap (1) { Position (HalfRight) Start (Right, Top) } ";
    const std::string stacked =
        "Interlaced (Yes) { Simultaneous (0, 1) } " + taps({"Normal", "Normal"}, "Left, Bottom");
    const std::string refused;
    const struct {
        u32 from, to;
        std::string source, converted;
    } cases[] = {
        {mivra, kimro, "LUT (Log)", "LUT (Normal)"},
        {mivra, kimro, "LUT (Binary)", "LUT (Binary)"},
        {mivra, kimro, "DataFPGAControl (8)", refused},
        {kimro, nusto, "LUT (Binary) ScanType (LineScan) DataFPGAControl (1)",
         "LUT (Normal) ScanType (LineScan) FastRearm (Yes)"},
        {kimro, nusto, "BitDepth (10) " + inward,
         "BitDepth (10) " + inward + zones("22111") +
             "XZonePixelExtractor (LineEnds) Interlaced (No) AcquisitionBitstream (EP1S20_CL_TCxTx_Base.dat)"},
        {kimro, lobet, stacked, stacked + zones("21112") + "XZonePixelExtractor (Left)"},
        {kimro, opril, "BitDepth (14) " + inward, refused},
        {kimro, opril, taps({"Normal", "Adjacent"}), refused},
        {kimro, opril, "BitDepth (8) SwapColumns (Yes)", refused},
        {kimro, opril, "DataFPGAControl (1)", refused},
        {kimro, pexul, "BitDepth (8)", refused},
        {nusto, pexul, "AcquisitionBitstream (a_alt1.dat)",
         "AcquisitionBitstream (Class07.dat) BitMapping (TenTapAlt1)"},
        {nusto, pexul, "AcquisitionBitstream (a_ALT1.dat)", "AcquisitionBitstream (Class07.dat) BitMapping (Standard)"},
        {nusto, pexul, "BitDepth (8)", "BitDepth (8)"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.source);
        Status status;
        const InterfaceTypeKey from = InterfaceTypeKey::exactly(c.from), to = InterfaceTypeKey::exactly(c.to);
        CameraFileDocument document(6.64);
        document.sections = {sectionWith(c.source, formatInterfaceTypeKey(from, status))};
        document.convertInterfaceInfo(from, to, status);
        EXPECT_EQ(status.code(), 0);
        ASSERT_EQ(document.sections.size(), c.converted == refused ? 1u : 2u);
        if (c.converted == refused) continue;
        EXPECT_EQ(written(document.sections[1]), written(sectionWith(c.converted, formatInterfaceTypeKey(to, status))));
    }
}

TEST(SectionConversion, CreatesSectionsAndActionsThatLoadOnAllSuccessors)
{
    CameraFileDocument document = parsed(
        fileWith("InterfaceInfo (6021) { BitDepth (10) MaxImageSize (512, 256) AcquisitionWindow (0, 0, 512, 256) "
                 "DataFPGAControl (1) " +
                 taps({"HalfLeft", "HalfRight"}) + "} " +
                 "CameraReset { Action (Interface, Digital) { FrameTimeout (4321) } }"));
    const std::pair<Models, Models> steps[] = {{Kimro, Nusto}, {Kimro, Opril}, {Kimro, Lobet},
                                               {Nusto, Pexul}, {Nusto, Qorba}, {Opril, Rusel}};
    Status status;
    document.convertInterfaceInfo(keyOfModel(Mivra), keyOfModel(Kimro), status);
    for (const auto& [from, to] : steps) {
        SCOPED_TRACE(to);
        Unit unit(keyOfModel(to).value);
        document.convertInterfaceInfo(keyOfModel(from), keyOfModel(to), unit.status);
        parsed(written(document)).applyToAcqUnit(unit, unit.status);
        unit->changeExecutionState(ExecutionState::CameraInitialized, unit.status);
        EXPECT_EQ(unit.status.code(), 0);
        EXPECT_EQ(unit->attributeOrZero<u32>(IMG_ATTR_FRAMEWAIT_MSEC), 4321u);
    }
}

TEST(CameraFileDocument, KeepsSeparateSettingsForEachModel)
{
    CameraFileDocument all(6.64);
    for (const KnownModel& model : boardModels()) {
        if (model.isOneOf(withoutSynlink)) continue; // these models use old-style camera files
        SCOPED_TRACE(model.name);
        const u32 type = model.name == Sorvik ? 0x6112 : model.typeCode;
        CameraFileDocument own(6.64), again(6.64);
        {
            Unit unit(type);
            unit->setAttributeU32(IMG_ATTR_FRAMEWAIT_MSEC, type, unit.status);
            for (const u32 name : {IMG_ATTR_CAMERA_MANUFACTURER, IMG_ATTR_CAMERA_MODEL})
                unit->setAttributeString(name, "", unit.status); // smart cameras have default names
            unit->configureTrigger({.action = TriggerAction::endOfAcquisition, .high = false}, unit.status);
            own.captureFromAcqUnit(unit, unit.status);
            const std::string others = written(all);
            all = parsed(others);
            all.createZeroedSection(unit, unit.status);
            all.captureFromAcqUnit(unit, unit.status);
            EXPECT_TRUE(written(all).starts_with(others.substr(0, others.size() - 2)));
            EXPECT_EQ(unit.status.code(), 0);
        }
        EXPECT_EQ(written(parsed(written(own))), written(own));

        Unit unit(type);
        parsed(written(all)).applyToAcqUnit(unit, unit.status);
        again.captureFromAcqUnit(unit, unit.status);
        EXPECT_EQ(unit.status.code(), 0);
        EXPECT_EQ(written(again), written(own));
    }
}

TEST(CameraFileDocument, AddsNewSectionsBeforeMatchingWildcards)
{
    Unit unit(nusto);
    CameraFileDocument document = parsed(fileWith("InterfaceInfo (6022) { BitDepth (10) } InterfaceInfo (6023) { "
                                                  "BitDepth (12) } InterfaceInfo (60xx) { BitDepth (14) }"));
    const std::string wildcards = written(document.sections[2]);
    document.createZeroedSection(unit, unit.status);
    document.captureFromAcqUnit(unit, unit.status);
    ASSERT_EQ(document.sections.size(), 3u);
    EXPECT_EQ(document.sections[1].getValue<u32>(IMG_ATTR_BITSPERPIXEL, unit.status), 8u);
    EXPECT_EQ(written(document.sections[2]), wildcards);

    document.removeInterfaceInfo(unit, unit.status);
    EXPECT_TRUE(document.supportsAcqUnit(unit));
    document.removeInterfaceInfo(unit, unit.status);
    document.applyToAcqUnit(unit, unit.status);
    EXPECT_EQ(unit.status.code(), GRABIX_ERROR_CAMERA_FILE_CORRUPT);
}
