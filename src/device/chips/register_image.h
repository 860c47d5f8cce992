// Helpers for chips whose registers are computed from a unit's attributes, and sent in one request to the kernel
// driver.
#pragma once

#include <algorithm>
#include <array>

#include "attributes/attribute_owner.h"
#include "platform/memory_block.h"
#include "runtime/kernel_channel.h"

// Reads attributes of a unit, and collects all errors in one status.
class ChipSettings {
public:
    ChipSettings(const AttributeOwner& unit, Status& status) : unit_(unit), status_(status) {}

    u32 number(u32 id) const { return unit_.getAttributeU32(id, status_); }
    double real(u32 id) const { return unit_.getAttributeDouble(id, status_); }
    Rect rect(u32 id) const { return unit_.getAttributeRect(id, status_); }
    bool isSet(u32 id) const; // for an attribute that is a flag or a number
    u32 bit(u32 id, u32 position) const { return u32{isSet(id)} << position; }
    u32 bitUnless(u32 id, u32 position) const { return u32{!isSet(id)} << position; }

    // Returns the table's entry at the index that the attribute contains. If the index is too high, fails with `error`,
    // and returns zeros.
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

// Sends the low eight bits of each value as the contents of a register.
template <class Request, std::size_t size>
void sendRegisters(const Request& request, u32 device, const std::array<u32, size>& values, Status& status)
{
    std::array<u8, size> image;
    std::ranges::transform(values, image.begin(), [](u32 value) { return static_cast<u8>(value); });
    const MemoryBlock block = MemoryBlock::wrap(image.data(), size);
    request(device, block.reference(), status);
}
