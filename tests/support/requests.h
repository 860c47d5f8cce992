// Names the requests to the kernel driver, so that a failed test shows which requests the library has sent.
#pragma once

#include <fstream>
#include <map>

#include "protocol/requests.h"
#include "simulator/control.h"
#include "tests/support/members.h"

using Requests = std::vector<std::string>;

// Returns the name that the request has in src/protocol/requests.h, but without `kernel`, for example "LockBufferList".
inline const std::string& nameOf(u32 request)
{
    static const std::map<u32, std::string> names = [] {
        std::map<u32, std::string> found;
        std::ifstream header(GRABIX_SOURCES "/src/protocol/requests.h");
        u32 id = 0;
        for (std::string word; header >> word;) {
            std::sscanf(word.c_str(), "%*[A-Za-z]<%u,", &id);
            if (word.starts_with("kernel") && word.ends_with(";")) found[id] = word.substr(6, word.size() - 7);
        }
        return found;
    }();
    return names.at(request);
}
inline const std::string& nameOf(const simulator::TracedRequest& request)
{
    return nameOf(request.id);
}

template <class Request>
Requests namesOf(const std::vector<Request>& requests)
{
    Requests names;
    for (const Request& request : requests) names.push_back(nameOf(request));
    return names;
}

// Describes a kernelConfigureTrigger by its arguments, without the board's handle and the channel.
inline std::string describeTrigger(const simulator::TracedRequest& request)
{
    std::array<u64, 8> arguments{};
    std::copy(request.arguments.begin() + 2, request.arguments.end(), arguments.begin());
    const auto [destinationKind, destination, connect, sourceKind, source, invert, isDrive, driveHandle] = arguments;
    return DESCRIBE(destinationKind, destination, connect, sourceKind, source, invert, isDrive, driveHandle);
}
