// What interface files and old-style camera files have in common: the name of their first section, and functions for
// values that are numbers.
#pragma once

#include "camerafile/description/attribute_binder.h"
#include "configfiles/ini_file.h"

inline constexpr const char* headerSection = "[GRABIX_HEADER]";

// Parses a number like AttributeBinder: a text without digits gives 0, and a negative number wraps around to a very
// large one.
inline u32 numberOf(const std::string& text)
{
    camerafile::AttributeBinder binder(camerafile::AttributeBinder::unbound, u32{0});
    binder.parseValue(text);
    return std::get<u32>(binder.getValue());
}

inline u32 getNumber(const IniFile& ini, std::string_view section, std::string_view key, Status& status)
{
    return numberOf(ini.getValue(section, key, status));
}

inline void setNumber(IniFile& ini, std::string_view section, std::string_view key, u32 number)
{
    ini.setValue(section, key, std::to_string(number));
}
