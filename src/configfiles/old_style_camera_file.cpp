#include "configfiles/old_style_camera_file.h"

#include <algorithm>

#include "configfiles/key_text.h"
#include "configfiles/old_style_keys.h"
#include "device/unit/acq_unit.h"

using camerafile::AttributeBinder;

namespace {

constexpr u32 fileVersion = 10;

std::size_t indexOfCameraName()
{
    const auto keys = oldStyleCameraFileKeys;
    return std::ranges::find(keys, std::string_view("CameraName"), &ModelKeyEntry::keyword) - keys.begin();
}

// Returns the size of a whole video frame, including the blanking intervals.
Rect wholeFrameOf(u32 cameraType)
{
    constexpr u32 with525Lines[] = {0, 1, 8, 10, 11, 12, 13}, with625Lines[] = {2, 3, 7, 14, 15, 16, 17};
    if (std::ranges::count(with525Lines, cameraType)) return Rect(0, 780, 0, 525);
    if (std::ranges::count(with625Lines, cameraType)) return Rect(0, 944, 0, 625);
    return Rect(0, 0xFFFFFFFF, 0, 0xFFFFFFFF);
}

} // namespace

void OldStyleCameraFile::open(FilePart, Status& status)
{
    status.merge(stored_.readStatus);
    ini_ = IniFile::read(stored_.text, status);
    upgrade(status);
    if (!supportsAcqUnit()) status.fail(GRABIX_ERROR_CAMERA_FILE_WRONG_INTERFACE);
}

void OldStyleCameraFile::upgrade(Status& status)
{
    const u32 version = getNumber(ini_, headerSection, "Version", status);
    if (version > fileVersion) status.fail(GRABIX_ERROR_CAMERA_FILE_TOO_NEW);
    if (status.ok() && version < fileVersion) upgradeTo10(status);
    if (status.ok()) setNumber(ini_, headerSection, "Version", fileVersion);
}

void OldStyleCameraFile::upgradeTo10(Status& status)
{
    constexpr u32 lastTypeForTavik = 3, tavik = 0x800, frameMode = 1;
    const auto number = [&](const char* key) { return getNumber(ini_, cameraSection, key, status); };

    if (number("CameraType") <= lastTypeForTavik) {
        const u32 served = number("InterfaceTypeEx");
        if (status.ok()) setNumber(ini_, cameraSection, "InterfaceTypeEx", served | tavik);
    }
    const std::optional<std::string> startField = ini_.findValue(cameraSection, "StartField");
    if (number("Mode") == frameMode && startField) ini_.setValue(cameraSection, "AcquireField", *startField);

    for (const char* key : {"ACQWinXoff", "ACQWinYoff", "ACQWinWidth", "ACQWinHeight"}) number(key); // must exist
    mustFitWindow_ = true;
}

// Reads the values of all keys from the file. If the file doesn't contain a key, uses the unit's current value.
void OldStyleCameraFile::bindKeys(Status& status)
{
    if (status.failed()) return;
    for (const ModelKeyEntry& entry : oldStyleCameraFileKeys) {
        const u32 id = unit_.board().model().isOneOf(entry.boundOn) ? entry.attribute : AttributeBinder::unbound;
        AttributeBinder& binder = binders_.emplace_back(id, camerafile::zeroValue(entry.type), entry.adaptor);
        if (const std::optional<std::string> text = ini_.findValue(entry.section, entry.keyword))
            binder.parseValue(*text);
        else
            binder.transfer(unit_, AttributeBinder::Direction::read, status);
    }
}

// Doesn't replace an existing file, because it may contain settings for other models, which this unit doesn't have.
void OldStyleCameraFile::prepareStoreAfterError(i32 openError, Status& status)
{
    if (!stored_.isMissing) return status.fail(openError);
    // Add all keys now, because a file keeps them in the order in which they were added.
    for (const ModelKeyEntry& entry : oldStyleCameraFileKeys) ini_.setValue(entry.section, entry.keyword, "");
    setNumber(ini_, headerSection, "Version", fileVersion);
    setNumber(ini_, cameraSection, "InterfaceTypeEx", interfaceTypeEx());
}

std::string OldStyleCameraFile::write(Status& status)
{
    if (status.failed()) return {};
    auto binder = binders_.begin();
    for (const ModelKeyEntry& entry : oldStyleCameraFileKeys)
        ini_.setValue(entry.section, entry.keyword, binder++->formatValue());
    return ini_.write();
}

void OldStyleCameraFile::applyToAcqUnit(Status& status)
{
    bindKeys(status);
    if (status.failed()) return;
    for (const AttributeBinder& binder : binders_) binder.apply(unit_, status);
    applyVideoStandard(status);
    Status ignored; // if no window fits, the next setup fails
    if (mustFitWindow_ && status.ok()) fitWindow(ignored);
}

// The files don't contain the taps or the largest image. Both follow from the type of the camera.
void OldStyleCameraFile::applyVideoStandard(Status& status)
{
    const Rect frame = wholeFrameOf(unit_.getAttributeU32(IMG_ATTR_CAMERATYPE, status));
    unit_.setAttributeU32(IMG_ATTR_TAP_DEMYSTIFY_TYPE, 0, status);
    unit_.setAttributeRect(IMG_ATTR_MAX_IMAGE_PRE_ASPECT_RATIO, frame, status);
    unit_.setAttributeRect(IMG_ATTR_TAP_0_VALID_RECT, unit_.getAttributeRect(IMG_ATTR_MAX_IMAGE_RECT, status), status);
}

void OldStyleCameraFile::captureFromAcqUnit(Status& status)
{
    bindKeys(status);
    if (status.failed()) return;
    for (AttributeBinder& binder : binders_) binder.transfer(unit_, AttributeBinder::Direction::read, status);
}

// Returns the board's bit in the mask of supported models.
u32 OldStyleCameraFile::interfaceTypeEx() const
{
    return unit_.board().attributeOrZero<u32>(IMG_ATTR_INTERFACE_TYPE_EX);
}

bool OldStyleCameraFile::supportsAcqUnit() const
{
    Status ignored;
    return (getNumber(ini_, cameraSection, "InterfaceTypeEx", ignored) & interfaceTypeEx()) != 0;
}

bool OldStyleCameraFile::isCurrentVersion() const
{
    Status ignored;
    return getNumber(ini_, headerSection, "Version", ignored) == fileVersion;
}

CameraNames OldStyleCameraFile::getNames() const
{
    if (!isCurrentVersion()) return {}; // the file couldn't be upgraded
    return {.model = ini_.findValue(cameraSection, "CameraName").value_or("")};
}

void OldStyleCameraFile::setNames(const CameraNames& names)
{
    if (!binders_.empty()) binders_[indexOfCameraName()].setValue(names.model);
}
