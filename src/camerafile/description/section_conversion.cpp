#include "camerafile/description/section_conversion.h"

#include <algorithm>

#include "device/inventory/board_models.h"

namespace camerafile {

namespace {

// ---- From tap codes to the zones of the third generation ----------------------------------------------------------

constexpr std::array<u32, 7> zoneIds = {
    IMG_ATTR_NUM_CAMERA_TAPS,        IMG_ATTR_NUM_CAMERA_X_ZONES,         IMG_ATTR_NUM_CAMERA_TAPS_PER_X_ZONE,
    IMG_ATTR_NUM_CAMERA_Y_ZONES,     IMG_ATTR_NUM_CAMERA_TAPS_PER_Y_ZONE, IMG_ATTR_X_ZONE_PIXEL_EXTRACTOR,
    IMG_ATTR_Y_ZONE_PIXEL_EXTRACTOR,
};
using TapZoneLayout = std::array<u32, zoneIds.size()>;

// The taps of a section, in the form in which the rules below describe them. No rule has more than two taps, so only
// the first two are stored. If there is only one, the values for the second are 0.
struct TapConfiguration {
    u32 taps = 0;
    bool stacked = false;
    std::array<u32, 2> positions{}, directions{}; // values of TapCode, and of IMG_ATTR_TAP_0_DIRECTION

    bool operator==(const TapConfiguration&) const = default;
};

struct TapConfigurationRule {
    TapConfiguration key;
    TapZoneLayout layout;
};

constexpr bool flat = false, stacked = true;
constexpr TapConfigurationRule tapConfigurationRules[] = {
    {{1, flat, {tapNormal}, {1}}, {1, 1, 1, 1, 1, 0, 0}},
    {{1, flat, {tapNormal}, {0}}, {1, 1, 1, 1, 1, 0, 0}},
    {{2, flat, {tapHalfLeft, tapHalfRight}, {1, 1}}, {2, 2, 1, 1, 1, 0, 0}},
    {{2, flat, {tapHalfLeft, tapHalfRight}, {0, 0}}, {2, 2, 1, 1, 1, 0, 0}},
    {{2, flat, {tapHalfLeft, tapHalfRight}, {1, 3}}, {2, 2, 1, 1, 1, 1, 0}},
    {{2, flat, {tapHalfLeft, tapHalfRight}, {0, 2}}, {2, 2, 1, 1, 1, 1, 0}},
    {{2, flat, {tapNormal, tapNormal}, {1, 1}}, {2, 1, 2, 1, 1, 0, 0}},
    {{2, flat, {tapNormal, tapNormal}, {0, 0}}, {2, 1, 2, 1, 1, 0, 0}},
    {{2, flat, {tapAdjacent, tapAdjacent}, {1, 1}}, {2, 1, 2, 1, 1, 0, 0}},
    {{2, flat, {tapAdjacent, tapAdjacent}, {0, 0}}, {2, 1, 2, 1, 1, 0, 0}},
    {{2, flat, {tapHalfTop, tapHalfBottom}, {1, 1}}, {2, 1, 1, 2, 1, 0, 0}},
    {{2, flat, {tapHalfTop, tapHalfBottom}, {0, 0}}, {2, 1, 1, 2, 1, 0, 0}},
    {{2, flat, {tapHalfTop, tapHalfBottom}, {1, 0}}, {2, 1, 1, 2, 1, 0, 0}},
    {{2, flat, {tapHalfTop, tapHalfBottom}, {0, 1}}, {2, 1, 1, 2, 1, 0, 0}},
    {{2, stacked, {tapNormal, tapNormal}, {1, 1}}, {2, 1, 1, 1, 2, 0, 0}},
    {{2, stacked, {tapNormal, tapNormal}, {0, 0}}, {2, 1, 1, 1, 2, 0, 0}},
};

// The rules only apply to these pixel depths, and to sections that don't contain a depth.
bool isConvertibleDepth(u32 taps, const u32* bits)
{
    if (!bits || *bits == 8 || *bits == 10 || *bits == 12) return true;
    return taps == 1 && (*bits == 14 || *bits == 16 || *bits == 32);
}

TapZoneLayout findZoneLayout(const InterfaceInfo& section, Status& status)
{
    TapConfiguration query{section.countTaps(), section.stacked};
    for (u32 tap = 0; tap < query.taps; ++tap) {
        const u32 direction = section.getValue<u32>(tapIds[tap].direction, status);
        if (tap >= query.positions.size()) continue;
        query.positions[tap] = section.tapCodes[tap];
        query.directions[tap] = direction;
    }
    if (isConvertibleDepth(query.taps, section.findValue<u32>(IMG_ATTR_BITSPERPIXEL)))
        for (const TapConfigurationRule& rule : tapConfigurationRules)
            if (rule.key == query) return rule.layout;
    status.fail(GRABIX_ERROR_CANNOT_PERFORM);
    return {};
}

// ---- Conversions from one model to another ------------------------------------------------------------------------

struct Conversion {
    const InterfaceInfo& source;
    InterfaceInfo copy;    // the section for the target, which begins as a copy of `source`
    const char* bitstream; // the name of the bitstream for the target
};

constexpr u32 normalLUT = 0, binaryLUT = 4, inverseBinaryLUT = 5;

bool hasSharedAttributes(const Conversion& conversion)
{
    return !conversion.copy.binders().empty();
}

bool canConvertFromMivra(const Conversion& conversion)
{
    return !conversion.source.isTrue(IMG_ATTR_CL_MEDIUM_CONFIGURATION);
}

void convertFromMivra(Conversion& conversion, Status&)
{
    const u32* table = conversion.copy.findValue<u32>(IMG_ATTR_LUT);
    if (table && *table != binaryLUT && *table != inverseBinaryLUT)
        conversion.copy.setValueU32(IMG_ATTR_LUT, normalLUT);
}

bool canConvertFromKimro(const Conversion& conversion)
{
    Status status;
    if (conversion.source.countTaps() > 0) findZoneLayout(conversion.source, status);
    return status.ok() && !conversion.source.isTrue(IMG_ATTR_SWAP_COLUMNS) && hasSharedAttributes(conversion);
}

void convertFromKimro(Conversion& conversion, Status& status)
{
    auto& [source, copy, bitstream] = conversion;
    if (copy.findValue<u32>(IMG_ATTR_LUT)) copy.setValueU32(IMG_ATTR_LUT, normalLUT);
    if (copy.isTrue(IMG_ATTR_LINESCAN)) copy.setValueBool32(IMG_ATTR_FAST_REARM, Bool32(1u));
    if (source.countTaps() == 0) return;

    // Describe the taps by zones. The copy already contains their directions and the pixel depth.
    const TapZoneLayout layout = findZoneLayout(source, status);
    copy.setValueBool32(IMG_ATTR_INTERLACED_CAPABLE, source.stacked);
    copy.setValueBool32(IMG_ATTR_INTERLACED, source.stacked);
    for (std::size_t i = 0; i < layout.size(); ++i) copy.setValueU32(zoneIds[i], layout[i]);
    copy.setValueBool32(IMG_ATTR_NEED_Y_CHIP, Bool32());
    copy.setValueBool32(IMG_ATTR_NEED_Z_CHIP, Bool32());
    copy.setValueU32(IMG_ATTR_TEST_IMAGE_TYPE, 0);
    if (source.findValue<u32>(IMG_ATTR_BITSPERPIXEL)) copy.setValueString(IMG_ATTR_ACQUISITION_BITSTREAM, bitstream);
}

std::string_view bitstreamOf(const InterfaceInfo& section)
{
    const std::string* name = section.findValue<std::string>(IMG_ATTR_ACQUISITION_BITSTREAM);
    return name ? std::string_view(*name) : "";
}

void convertFromOpril(Conversion& conversion, Status&)
{
    if (!bitstreamOf(conversion.source).empty())
        conversion.copy.setValueString(IMG_ATTR_ACQUISITION_BITSTREAM, conversion.bitstream);
}

void convertFromNusto(Conversion& conversion, Status& status)
{
    const std::string_view name = bitstreamOf(conversion.source);
    if (!name.empty()) conversion.copy.setValueU32(IMG_ATTR_BIT_MAPPING, bitMappingOfBitstream(name));
    convertFromOpril(conversion, status);
}

struct InterfaceConversionRule {
    Models from, to;
    bool (*canConvert)(const Conversion&);
    void (*convert)(Conversion&, Status&);
    const char* bitstream;
};

constexpr InterfaceConversionRule sectionConversionRules[] = {
    {Mivra, Kimro, canConvertFromMivra, convertFromMivra},
    {Kimro, Nusto, canConvertFromKimro, convertFromKimro, "EP1S20_CL_TCxTx_Base.dat"},
    {Kimro, Opril, canConvertFromKimro, convertFromKimro, "CL_TCxTx_Base-Class01.dat"},
    {Kimro, Lobet, canConvertFromKimro, convertFromKimro, "CL_TCxTx_Base-Class02.dat"},
    {Nusto, Pexul, hasSharedAttributes, convertFromNusto, "Class07.dat"},
    {Nusto, Qorba, hasSharedAttributes, convertFromNusto, "Class08.dat"},
    {Opril, Rusel, hasSharedAttributes, convertFromOpril, "Class09.dat"},
};

const InterfaceConversionRule* findRule(const InterfaceTypeKey& from, const InterfaceTypeKey& to)
{
    for (const InterfaceConversionRule& rule : sectionConversionRules)
        if (from.matches(keyOfModel(rule.from)) && to.matches(keyOfModel(rule.to))) return &rule;
    return nullptr;
}

InterfaceInfo copyInterfaceInfoForTarget(const InterfaceInfo& section, Models target,
                                         const TargetAttributeList& attributes)
{
    InterfaceInfo copy = section;
    copy.key.value = keyOfModel(target).value;
    for (const AttributeBinder& binder : section.binders())
        if (!attributes.contains(binder.getAttributeId())) copy.removeBinder(binder.getAttributeId());
    return copy;
}

} // namespace

InterfaceTypeKey keyOfModel(Models model)
{
    return InterfaceTypeKey::exactly(std::ranges::find(boardModels(), model, &BoardModel::name)->typeCode);
}

TargetAttributeList listInterfaceTypeAttributes(const InterfaceTypeKey& to, Status& status)
{
    const BoardModel* model = findBoardModel(to.value);
    if (!model) status.fail(GRABIX_ERROR_UNKNOWN_DEVICE_TYPE);
    return status.ok() ? collectAvailableAttributeIds(model->name, allCategories) : TargetAttributeList();
}

bool canConvertInterfaceInfo(const InterfaceTypeKey& from, const InterfaceTypeKey& to, const InterfaceInfo& section,
                             const TargetAttributeList& attributes)
{
    const InterfaceConversionRule* rule = findRule(from, to);
    return rule && rule->canConvert({section, copyInterfaceInfoForTarget(section, rule->to, attributes)});
}

InterfaceInfo convertInterfaceInfo(const InterfaceTypeKey& from, const InterfaceTypeKey& to,
                                   const InterfaceInfo& section, const TargetAttributeList& attributes, Status& status)
{
    const InterfaceConversionRule* rule = findRule(from, to);
    if (!rule) status.fail(GRABIX_ERROR_CAMERA_FILE_WRONG_INTERFACE);
    if (status.failed()) return InterfaceInfo();
    Conversion conversion{section, copyInterfaceInfoForTarget(section, rule->to, attributes), rule->bitstream};
    rule->convert(conversion, status);
    return status.ok() ? std::move(conversion.copy) : InterfaceInfo();
}

u32 bitMappingOfBitstream(std::string_view name)
{
    const auto contains = [&](const char* part) { return name.find(part) != name.npos; };
    return (contains("_Alt1") || contains("_alt1")) && contains(".dat") ? 1 : 0;
}

} // namespace camerafile
