#include "configfiles/camera_file_upgrades.h"

#include <algorithm>

#include "attributes/registry.h"
#include "platform/text.h"

using camerafile::InterfaceInfo;
using camerafile::keyOfModel;
using Document = camerafile::CameraFileDocument;

namespace {

void addConvertedSection(Document& document, Models from, Models to, Status& status)
{
    document.convertInterfaceInfo(keyOfModel(from), keyOfModel(to), status);
}

// Calls `change` for each section. If several sections have matching keys, the library uses only the first of them, so
// `change` gets this one several times. A repeated change must have no further effect.
template <class Change>
void forEachSection(Document& document, Change change)
{
    for (const InterfaceInfo& section : document.sections) change(*document.findInterfaceInfo(section.key));
}

// Hesk is like Jalvo, but has only 16 data lines. So it gets a copy of the section for Jalvo only if the camera
// delivers at most 16 bits at once, on the low data lanes.
void addHesk(Document& document, Status& status)
{
    const InterfaceInfo* const jalvo = document.findInterfaceInfo(keyOfModel(Jalvo));
    if (!jalvo || document.findInterfaceInfo(keyOfModel(Hesk))) return;
    const u32 taps = jalvo->countTaps();
    const u64 bytes = (jalvo->getValue<u32>(IMG_ATTR_BITSPERPIXEL, status) + u64{7}) / 8;
    if (!(taps == 1 && bytes <= 2) && !(taps == 2 && bytes == 1)) return;
    const u32 lane0 = jalvo->getValue<u32>(IMG_ATTR_TAP_0_FIRST_DATALANE, status);
    const u32 lane1 = taps == 2 ? jalvo->getValue<u32>(IMG_ATTR_TAP_1_FIRST_DATALANE, status) : 0;
    if (std::max(lane0, lane1) <= 2 && std::min(lane0, lane1) < 2)
        document.copyInterfaceInfo(keyOfModel(Jalvo), keyOfModel(Hesk), status);
}

// ---- Version 5.0 --------------------------------------------------------------------------------------------------

// In older files, each pixel of 24 or 32 bits is a color pixel. Since version 5.0, a section contains the number of
// components, and the thresholds apply to a single component.
void splitIntoComponents(InterfaceInfo& section, Status& status)
{
    const u32 bits = section.getValue<u32>(IMG_ATTR_BITSPERPIXEL, status);
    const bool color = bits == 24 || bits == 32;
    if (color) {
        section.setValueU32(IMG_ATTR_BITSPERPIXEL, 32);
        section.setValueBool32(IMG_ATTR_SWAP_RGB, Bool32(1u));
    }
    const u32 components = color ? 3 : 1, phantoms = color ? 1 : 0;
    section.setValueU32(IMG_ATTR_NUM_COMPONENTS, components);
    section.setValueU32(IMG_ATTR_PHANTOM_COMPONENTS, phantoms);

    // Compatibility: a threshold for 24 bits keeps only its lowest 6 bits (24 / 4), although a component has 8 bits
    // now. This must stay, so that existing files have the same effect as before.
    for (const u32 id : {IMG_ATTR_BIN_THRESHOLD_HIGH, IMG_ATTR_BIN_THRESHOLD_LOW})
        if (const u32* threshold = section.findValue<u32>(id))
            section.setValueU32(id, *threshold & highestNumber(bits / (components + phantoms)));
}

// Sets the bits that the data lines of the second and the fourth byte carry. These bits are missing in older files for
// one model of camera, which describeTapsAndComponents() recognizes.
void mapOddBytes(InterfaceInfo& section, Status& status)
{
    LinesVector lines = section.getValueVector64(IMG_ATTR_DATALINES, status);
    for (const u32 first : {8, 24})
        for (u32 line = first; line < first + 8; ++line) lines[line] = line;
    section.setValueVector64(IMG_ATTR_DATALINES, lines);
}

// In older files, the entries for unused data lines can repeat bits that other lines carry. Since version 5.0, each bit
// may appear only once, so repeated bits are replaced.
void repairDataLines(InterfaceInfo& section)
{
    const LinesVector* const stored = section.findValue<LinesVector>(IMG_ATTR_DATALINES);
    const u32* const bits = section.findValue<u32>(IMG_ATTR_BITSPERPIXEL);
    if (!stored || !bits) return;
    LinesVector lines = *stored;
    for (u32 k = *bits; k < 16; ++k)
        if (lines[k] < *bits && std::count(lines.begin(), lines.begin() + k, lines[k]) > 0)
            lines[k] = *bits <= 8 ? lines[k] + *bits : k;
    section.setValueVector64(IMG_ATTR_DATALINES, lines);
}

// Camera Link signals are always differential, and their polarity is fixed. So these settings must be true.
void fixCameraLinkSignals(InterfaceInfo& section)
{
    for (const u32 id : {IMG_ATTR_HIGH_TRUE_ENABLEA, IMG_ATTR_HIGH_TRUE_ENABLEB, IMG_ATTR_HIGH_TRUE_ENABLEC,
                         IMG_ATTR_HIGH_TRUE_ENABLED, IMG_ATTR_HIGH_TRUE_PCLK, IMG_ATTR_PCLK_DIFFERENTIAL,
                         IMG_ATTR_ENABLE_AB_DIFFERENTIAL, IMG_ATTR_ENABLE_CD_DIFFERENTIAL, IMG_ATTR_DATA_DIFFERENTIAL,
                         IMG_ATTR_CTRL_LINES_DIFFERENTIAL})
        if (const Bool32* value = section.findValue<Bool32>(id); value && !*value)
            section.setValueBool32(id, Bool32(1u));
}

void describeTapsAndComponents(Document& document, Status& status)
{
    constexpr u32 lineScanCamera = 5;
    const bool lacksOddBytes =
        equalsIgnoringCase(document.manufacturer, "Cohu") && equalsIgnoringCase(document.model, "DSPX-2000");
    forEachSection(document, [&](InterfaceInfo& section) {
        splitIntoComponents(section, status);
        if (lacksOddBytes) mapOddBytes(section, status);
        repairDataLines(section);
        if (const u32* type = section.findValue<u32>(IMG_ATTR_CAMERATYPE))
            section.setValueBool32(IMG_ATTR_LINESCAN, *type == lineScanCamera);
        if (section.key.value == keyOfModel(Mivra).value) fixCameraLinkSignals(section);
    });
    for (InterfaceInfo& section : document.sections)
        if (section.countTaps() == 0) section.tapCodes[0] = camerafile::tapNormal;
}

// ---- Later versions -----------------------------------------------------------------------------------------------

void addNustoAndOpril(Document& document, Status& status)
{
    document.addMissingKimroActions(status);
    addConvertedSection(document, Kimro, Nusto, status);
    addConvertedSection(document, Kimro, Opril, status);
}

// Also upgrades the section for Pexul. In older files, the name of the bitstream selects the mapping of the bits. Since
// version 6.6, the mapping has its own attribute, and the name of the bitstream is always the same.
void addQorbaAndRusel(Document& document, Status& status)
{
    addConvertedSection(document, Nusto, Qorba, status);
    addConvertedSection(document, Opril, Rusel, status);
    InterfaceInfo* const pexul = document.findInterfaceInfo(keyOfModel(Pexul));
    if (!pexul) return;
    if (!pexul->findValue<u32>(IMG_ATTR_BIT_MAPPING)) {
        const std::string bitstream = pexul->getValueString(IMG_ATTR_ACQUISITION_BITSTREAM, status);
        pexul->setValueU32(IMG_ATTR_BIT_MAPPING, camerafile::bitMappingOfBitstream(bitstream));
    }
    pexul->setValueString(IMG_ATTR_ACQUISITION_BITSTREAM, "Class07.dat");
}

void resetBayer(Document& document, Status&)
{
    constexpr u32 noPattern = 0xFFFFFFFF;
    forEachSection(document, [](InterfaceInfo& section) {
        section.setValueU32(IMG_ATTR_BAYER_PATTERN, noPattern);
        for (const u32 id : {IMG_ATTR_BAYER_RED_GAIN, IMG_ATTR_BAYER_GREEN_GAIN, IMG_ATTR_BAYER_BLUE_GAIN})
            section.setValueDouble(id, 1.0);
    });
}

template <Models from, Models to>
void addConverted(Document& document, Status& status)
{
    addConvertedSection(document, from, to, status);
}

// The steps in the order of the versions. Versions that aren't listed need no change to older files.
constexpr struct {
    double version;
    void (*step)(Document&, Status&);
} upgrades[] = {
    {4.1, addHesk},
    {firstVersionWithTaps, describeTapsAndComponents},
    {5.1, addConverted<Mivra, Kimro>},
    {5.5, addNustoAndOpril},
    {5.7, addConverted<Kimro, Lobet>},
    {6.4, addConverted<Nusto, Pexul>},
    {6.6, addQorbaAndRusel},
    {currentCameraFileVersion, resetBayer},
};

} // namespace

void upgradeCameraFile(Document& document, Status& status)
{
    for (const auto& [version, step] : upgrades) {
        if (status.failed() || document.version >= version) continue;
        step(document, status);
        document.version = version;
    }
}
