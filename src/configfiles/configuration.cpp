#include "configfiles/configuration.h"

#include <set>

#include "attributes/attribute.h"
#include "attributes/attribute_file.h"
#include "grabix/attributes.h"

using camerafile::AttributeBinder;

StoredConfiguration readConfiguration(const std::string& interfaceFile, u32 port)
{
    StoredConfiguration stored{interfaceFile};
    stored.interfaceFile = InterfaceFile::open(interfaceFile, stored.reading);
    const std::optional<std::string> camera =
        stored.interfaceFile ? stored.interfaceFile->findFirstCameraFile(port) : std::nullopt;
    if (camera) stored.cameraFile = readCameraText(*camera);
    return stored;
}

// By the serial number, so that a board has one object whatever it is called.
BoardReference openStored(const StoredConfiguration& stored, u32 port, Status& status)
{
    status.merge(stored.reading);
    return status.ok() ? GrabixBoard::openBySerialNumber(stored.interfaceFile->getSerialNumber(), port, status)
                       : BoardReference();
}

void loadInterfaceConfig(GrabixAcqUnit& unit, StoredConfiguration& stored, Status& status)
{
    status.merge(stored.reading);
    if (status.ok()) stored.interfaceFile->applyToAcqUnit(unit, status);
    if (status.ok()) unit.setInterfaceFile(stored.name);
}

void loadConfiguration(GrabixAcqUnit& unit, StoredConfiguration& stored, Status& status)
{
    unit.changeExecutionState(ExecutionState::Closed, status);
    unit.changeExecutionState(ExecutionState::Open, status);
    loadInterfaceConfig(unit, stored, status);
    const std::string camera = cameraFileOfChannel(unit, status);
    if (status.failed()) return;
    if (stored.cameraFile)
        loadCameraConfig(unit, *stored.cameraFile, status);
    else
        loadCameraConfig(unit, camera, status); // the board's own
}

void storeConfiguration(GrabixAcqUnit& unit, const std::string& interfaceFile, Status& status)
{
    cameraFileOfChannel(unit, status); // a unit without one stores nothing
    // All of them, or this wouldn't end while another thread keeps switching the video input.
    std::set<std::string> stored;
    storeInterfaceConfig(unit, interfaceFile, status, [&] {
        if (stored.contains(cameraFileOfChannel(unit, status))) return true;
        stored.insert(storeCameraConfigOfChannel(unit, status));
        return false;
    });
}

ConfigurationCopy::ConfigurationCopy(GrabixAcqUnit& source)
    : model_(source.board().model()),
      cameraAttributes_(camerafile::cameraOf(source).attributes),
      defaultActions_(camerafile::cameraOf(source).defaultActions)
{
    // Listed before any is read: a read may change the state, and let other threads have the board meanwhile.
    std::vector<AttributeBinder> all;
    for (const AttributeMap* attributes : {&source.board().attributes(), &source.attributes()})
        for (const auto& [id, attribute] : *attributes)
            if (canBeTakenOver(id)) all.emplace_back(id, camerafile::zeroValue(attribute->getType()));

    for (AttributeBinder& value : all) {
        Status reading;
        value.transfer(source, AttributeBinder::Direction::read, reading);
        if (reading.ok()) values_.push_back(std::move(value));
    }
}

void ConfigurationCopy::applyToAcqUnit(GrabixAcqUnit& destination) const
{
    camerafile::copyCameraDescription(destination, cameraAttributes_, defaultActions_);
    const u32 channel = destination.tryAttribute<u32>(IMG_ATTR_CHANNEL);
    const bool isOtherModel = &destination.board().model() != &model_;
    for (const AttributeBinder& value : values_) {
        if (isOtherModel && namesCameraFile(value.getAttributeId())) continue;
        Status ignored;
        value.apply(destination, ignored);
    }
    // A new channel may have brought the description of the destination's own camera file.
    if (destination.tryAttribute<u32>(IMG_ATTR_CHANNEL) != channel)
        camerafile::copyCameraDescription(destination, cameraAttributes_, defaultActions_);
}
