// The types of the requests to the kernel driver. A request is sent as a record, which begins with the number of the
// request and ends with the arguments, each at its natural alignment. The library packs it, and the driver unpacks it.
#pragma once

#include <array>
#include <cstddef>
#include <cstring>
#include <tuple>
#include <type_traits>

#include "platform/types.h"
#include "protocol/padding.h"

class Status;

template <u32 number, class Answer, class... Arguments>
struct Record {
    static_assert((hasNoHiddenPadding<std::remove_pointer_t<Arguments>> && ...));

    using Result = Answer;
    static constexpr u32 id = number;
    static constexpr u32 statusOffset = 8; // where the address of the caller's status is stored
    static constexpr u32 resultOffset = 16, argumentsOffset = 20;

    // The offset of each argument, followed by the end of the last argument.
    static constexpr std::array<u32, sizeof...(Arguments) + 1> offsets = [] {
        std::array<u32, sizeof...(Arguments) + 1> at{};
        u32 end = argumentsOffset;
        std::size_t i = 0;
        ((at[i] = (end + sizeof(Arguments) - 1) / sizeof(Arguments) * sizeof(Arguments),
          end = at[i++] + sizeof(Arguments)),
         ...);
        at[i] = end;
        return at;
    }();
    static constexpr u32 size = (offsets.back() + 7) / 8 * 8;
    using Bytes = std::array<std::byte, size>;

    // Fills the record with zeros first, so that the result of a request that isn't executed is 0.
    static Bytes pack(i32* status, Arguments... arguments)
    {
        Bytes bytes{};
        std::size_t i = 0;
        std::memcpy(bytes.data(), &id, sizeof id);
        std::memcpy(bytes.data() + statusOffset, &status, sizeof status);
        (std::memcpy(bytes.data() + offsets[i++], &arguments, sizeof arguments), ...);
        return bytes;
    }

    static std::tuple<Arguments...> unpack(const void* record)
    {
        std::tuple<Arguments...> arguments;
        std::size_t i = 0;
        std::apply(
            [&](auto&... a) { (std::memcpy(&a, static_cast<const std::byte*>(record) + offsets[i++], sizeof a), ...); },
            arguments);
        return arguments;
    }
};

// A request to a board. It is called like a function, for example kernelArmAcquisition(device, channel, status).
template <u32 id, class Signature>
struct DeviceRequest;
template <u32 id, class Result, class... Arguments>
struct DeviceRequest<id, Result(Arguments...)> : Record<id, Result, u32, Arguments...> {
    Result operator()(u32 device, Arguments... arguments, Status& status) const;
};

// A request to a board that releases something. Unlike other requests, it takes effect even if the status already holds
// an error.
template <u32 id, class Signature>
struct ReleaseRequest;
template <u32 id, class Result, class... Arguments>
struct ReleaseRequest<id, Result(Arguments...)> : DeviceRequest<id, Result(Arguments...)> {
    Result operator()(u32 device, Arguments... arguments, Status& status) const;
};

// A request to the driver itself.
template <u32 id, class Signature>
struct DriverRequest;
template <u32 id, class Result, class... Arguments>
struct DriverRequest<id, Result(Arguments...)> : Record<id, Result, Arguments...> {
    Result operator()(Arguments... arguments, Status& status) const;
};
