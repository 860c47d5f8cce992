// Describes the contents of records by the names of their members.
#pragma once

#include <sstream>
#include <string>

// Returns the names and values of the given members, but leaves out members that are 0. For example,
// DESCRIBE(pulse.delay, pulse.width) returns "delay 5, width 6". It also accepts variables.
#define DESCRIBE(...) describeMembers(#__VA_ARGS__, __VA_ARGS__)

template <class Number>
std::string describeValue(Number number)
{
    return std::to_string(number);
}
template <class Number, std::size_t count>
std::string describeValue(const Number (&numbers)[count])
{
    std::string text;
    for (const Number number : numbers) text += (text.empty() ? "" : " ") + std::to_string(number);
    return text;
}

template <class... Members>
std::string describeMembers(const char* names, const Members&... members)
{
    std::istringstream remaining(names);
    std::string text;
    for (const std::string& value : {describeValue(members)...}) {
        std::string name;
        std::getline(remaining >> std::ws, name, ',');
        if (value.find_first_not_of("0 ") == value.npos) continue;
        text += (text.empty() ? "" : ", ") + name.substr(name.rfind('.') + 1) + ' ' + value;
    }
    return text;
}
