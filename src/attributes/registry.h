// The two tables of attributes: one for boards and one for units. They contain the attributes of each model, and the
// behavior of each attribute on that model. They are built when the library is loaded, and never destroyed.
#pragma once

#include <array>
#include <bit>
#include <memory>
#include <span>

#include "attributes/attribute.h"
#include "grabix/attributes.h"

// A set of models, with a bit for each model. The position of the bit is the model's column in both tables.
using Models = u32;
inline constexpr Models Tavik = 1 << 0, Relup = 1 << 1, Somav = 1 << 2, Pudex = 1 << 3, Gorup = 1 << 4, Hesk = 1 << 5,
                        Jalvo = 1 << 6, Kimro = 1 << 7, Lobet = 1 << 8, Mivra = 1 << 9, Nusto = 1 << 10,
                        Opril = 1 << 11, Pexul = 1 << 12, Qorba = 1 << 13, Rusel = 1 << 14, Sorvik = 1 << 15,
                        allModels = (1 << 16) - 1;

// clang-format off
inline constexpr Models
    frameGrabbers        = allModels & ~Sorvik, // Sorvik is a smart camera

    thirdGenGrabbers     = Lobet | Nusto | Opril | Pexul | Qorba | Rusel,
    thirdGeneration      = thirdGenGrabbers | Sorvik,
    latestGrabbers       = Pexul | Qorba | Rusel,
    twoTapGrabbers       = Lobet | Opril | Rusel,
    multiTapGrabbers     = Nusto | Pexul | Qorba,

    secondGeneration     = frameGrabbers & ~thirdGenGrabbers,
    withoutSynlink       = Tavik | Relup | Gorup,
    withOnboardMemory    = secondGeneration & ~Relup,
    group1               = secondGeneration & ~withoutSynlink,
    group1Analog         = Somav | Pudex,
    group1Digital        = group1 & ~group1Analog,
    parallelDigital      = Hesk | Jalvo,
    group1CameraLink     = Kimro | Mivra,

    colorAnalog          = Tavik | Gorup,
    monochromeAnalog     = Relup | Somav | Pudex,
    analogGrabbers       = colorAnalog | monochromeAnalog,
    with6431             = Relup | Somav, // their chip ML6431 extracts the sync signals from the video
    digitalGrabbers      = frameGrabbers & ~analogGrabbers,
    cameraLink           = group1CameraLink | thirdGenGrabbers,

    withLookupTables     = secondGeneration & ~(Tavik | Kimro),
    withPatternGenerator = group1 | thirdGenGrabbers;
// clang-format on

// Masks of the states in which an attribute can be read or written. stateOpen stands for the state Open, in which files
// are loaded. untilArmed includes Armed, and sinceAcquiring includes Stopped.
inline constexpr u32 never = 0, stateOpen = 0x11, untilArmed = 0x29111, sinceAcquiring = 0x11100000,
                     always = 0xFFFFFFFF;

struct AttributeRegistryRecord {
    AttributeDescription description;
    // The prototype for each model. nullptr if the model doesn't have the attribute.
    std::array<std::shared_ptr<const Attribute>, std::bit_width(allModels)> perModel{};
};

std::span<const AttributeRegistryRecord> boardAttributeRegistry();
std::span<const AttributeRegistryRecord> acqUnitAttributeRegistry();

// ---- How to write a row -------------------------------------------------------------------------------------------
//
//     attribute(ID(IMG_ATTR_CLAMP_STOP), "Clamp Stop", 8, always, stateOpen,
//               {on(Relup, Simple(105u, InRangeAttrConst(IMG_ATTR_CLAMP_START, 255, GRABIX_ERROR_BAD_CLAMP_STOP))),
//                on(Somav | Pudex, Simple(117u, ...))}),
//
// The arguments are the id, the display name, the category (see AttributeDescription), the states in which the
// attribute can be read, the states in which it can be written, and a manager for each group of models.

struct AttributeName {
    u32 id;
    const char* text;
};
#define ID(constant)                                                                                                   \
    AttributeName                                                                                                      \
    {                                                                                                                  \
        constant, #constant                                                                                            \
    }

// A prototype, and the models that use it.
struct Behavior {
    Models models;
    std::shared_ptr<Attribute> prototype;
};

template <class Manager>
Behavior on(Models models, Manager manager)
{
    return {models, std::make_shared<AcqUnitAttribute<Manager>>(std::move(manager))};
}

AttributeRegistryRecord attribute(AttributeName name, const char* displayName, u32 category, u32 readStates,
                                  u32 writeStates, std::initializer_list<Behavior> behaviors);

// Creates a row for an unused id, which no model has.
AttributeRegistryRecord unusedAttribute(AttributeName name, const char* displayName);
