// How a pixel lies in memory: the attributes that follow from its bits and components, and the checks of what the
// firmware of a third-generation unit can take.
#pragma once

#include "registry/managers/unit_manager.h"

// ---- Bits, bytes and color ----------------------------------------------------------------------------------------

// What the stored attributes say of a pixel.
struct PixelFormat {
    u32 bits, components;
    u64 places; // components that carry color, and those that only fill up

    PixelFormat(const GrabixAcqUnit& unit, Status& status);
    u32 bitsPerPlace() const { return components ? static_cast<u32>(bits / places) : 0; }
    bool fits(u32 bitsPerComponent) const { return places == 0 || bitsPerComponent <= bits / places; }
    // One component alone, or three and a filler in 32 bits: there the pixel's bits say it all.
    bool isUsual() const { return components == 1 ? places == 1 : components == 3 && places == 4 && bits == 32; }
};

// Follows from the pixel format unless a value has been written and the format leaves a choice.
template <class Validator>
struct BitsPerComponent : UnitManager<u32> {
    static constexpr u32 automatic = 0xFFFFFFFF;
    Validator validator;
    u32 value = automatic;

    explicit BitsPerComponent(Validator validator) : validator(std::move(validator)) {}

    u32 getValue(GrabixAcqUnit& unit, bool, Status& status) const
    {
        const PixelFormat format(unit, status);
        return isAutomatic(format) ? format.bitsPerPlace() : value;
    }
    void setValue(GrabixAcqUnit&, const u32& newValue, bool, Status&) { value = newValue; }
    void prepareForAcquisition(GrabixAcqUnit& unit, Status& status) const
    {
        const PixelFormat format(unit, status);
        if (isAutomatic(format)) return;
        if (!format.fits(value)) status.fail(GRABIX_ERROR_BAD_BITS_PER_COMPONENT);
        validator.check(unit, value, status);
    }
    bool isAutomatic(const PixelFormat& format) const { return value == automatic || format.isUsual(); }
};

struct BytesPerPixel : UnitManager<u32> {
    u32 getValue(GrabixAcqUnit& unit, bool, Status& status) const;
};

// One code for bits, components and color representation together. A code that stands for none changes nothing, but
// reads as invalid and can't be acquired with.
struct ColorColorRep : UnitManager<u32> {
    bool invalid = false;

    u32 getValue(GrabixAcqUnit& unit, bool, Status& status) const;
    void setValue(GrabixAcqUnit& unit, const u32& code, bool, Status& status);
    void prepareForAcquisition(GrabixAcqUnit&, Status& status) const;
};

struct MonoColorRep : UnitManager<u32> {
    u32 getValue(GrabixAcqUnit& unit, bool, Status& status) const;
};

// The type of the image that the image-services library makes of a buffer.
struct ImageTypeManager : UnitManager<u32> {
    u32 getValue(GrabixAcqUnit& unit, bool, Status& status) const;
};

struct SwapRGBAllowed {
    using Owner = AttributeOwner;
    void check(AttributeOwner& unit, Bool32 swap, Status& status) const;
};

// ---- What the firmware can take -----------------------------------------------------------------------------------

// The entry's value, for those that answer yes or no.
bool isCapable(GrabixAcqUnit& unit, capability::Entry entry);

struct ThirdGenCheckCapabilities {
    using Owner = GrabixAcqUnit;
    capability::Entry entry;
    i32 error;

    ThirdGenCheckCapabilities(capability::Entry entry, i32 error) : entry(entry), error(error) {}
    void check(GrabixAcqUnit& unit, u32 value, Status& status) const;
};

struct ThirdGenBitsPerPixel {
    using Owner = GrabixAcqUnit;
    InRange<u32> range;
    ThirdGenCheckCapabilities capability;

    ThirdGenBitsPerPixel(InRange<u32> range, capability::Entry entry, i32 error)
        : range(range), capability(entry, error)
    {
    }
    void check(GrabixAcqUnit& unit, u32 value, Status& status) const
    {
        range.check(unit, value, status);
        capability.check(unit, value, status);
    }
};

struct ThirdGenTestImageType {
    using Owner = GrabixAcqUnit;
    void check(GrabixAcqUnit& unit, u32 type, Status& status) const;
};
