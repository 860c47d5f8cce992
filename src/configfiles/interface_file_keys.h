// The keys of an interface file, in the order in which they are applied and written.
#pragma once

#include <span>

#include "attributes/value_types.h"

inline constexpr const char *interfaceSection = "[INTERFACE_DATA]", *port0Section = "[PORT0]";

inline constexpr u32 portsInFile = 2;

struct KeyEntry {
    static constexpr u32 everyPort = 0xFFFFFFFF;
    enum Set { basic, full }; // the full set is for boards with old-style camera files

    const char* keyword;
    const char* section;
    Set set;
    u32 port;
    AttributeValueType type;
    u32 attribute;            // 0 if the value is only kept in the file
    const char* initial = ""; // the value if the file doesn't contain the key

    bool appliesToPort(u32 number) const { return port == number || port == everyPort; }
};

extern const std::span<const KeyEntry> interfaceFileKeys;

// The keys for boards whose InterfaceTypeEx is 1.
//
// Compatibility: their files stay at version 10, and the values aren't applied to units.
extern const std::span<const KeyEntry> legacyInterfaceFileKeys;
inline constexpr u32 legacyInterfaceTypeEx = 1;
