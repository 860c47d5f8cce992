// What the chips behind the kernel driver have in common: their registers are made of a unit's attributes, a byte each,
// and lent to the driver for one request.
#pragma once

#include <algorithm>
#include <array>

#include "attributes/attribute_owner.h"
#include "platform/memory_block.h"
#include "runtime/kernel_channel.h"

// Reads attributes, all into one status.
class ChipSettings {
public:
    ChipSettings(const AttributeOwner& unit, Status& status) : unit_(unit), status_(status) {}

    u32 number(u32 id) const { return unit_.getAttributeU32(id, status_); }
    double real(u32 id) const { return unit_.getAttributeDouble(id, status_); }
    Rect rect(u32 id) const { return unit_.getAttributeRect(id, status_); }
    bool isSet(u32 id) const; // a truth value, or a number that isn't 0
    u32 bit(u32 id, u32 position) const { return u32{isSet(id)} << position; }
    u32 bitUnless(u32 id, u32 position) const { return u32{!isSet(id)} << position; }

    // The entry of the table that the attribute names. Beyond the last: the error, and an entry of zeros.
    template <class Entry, std::size_t size>
    Entry choose(u32 id, const Entry (&table)[size], i32 error) const
    {
        const u32 index = number(id);
        if (index < size) return table[index];
        status_.fail(error);
        return {};
    }

private:
    const AttributeOwner& unit_;
    Status& status_;
};

// Each register takes the low eight bits of its value.
template <class Request, std::size_t size>
void sendRegisters(const Request& request, u32 device, const std::array<u32, size>& values, Status& status)
{
    std::array<u8, size> image;
    std::ranges::transform(values, image.begin(), [](u32 value) { return static_cast<u8>(value); });
    const MemoryBlock block = MemoryBlock::lend(image.data(), size);
    request(device, block.reference(), status);
}
