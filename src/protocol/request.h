// How a request crosses to the kernel driver: a record that begins with the request's number and ends with the
// arguments, each at its natural alignment. The library packs with these types, the driver unpacks with the same.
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
    static_assert((namesAllItsBytes<std::remove_pointer_t<Arguments>> && ...));

    using Result = Answer;
    static constexpr u32 id = number;
    static constexpr u32 statusOffset = 8; // the address of the caller's status
    static constexpr u32 resultOffset = 16, argumentsOffset = 20;

    // Where each argument stands; the last entry is the end of the last argument.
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

    // Zeroed first: a request that is not carried out answers 0.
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

// A request to one board, called as kernelArmAcquisition(device, channel, status).
template <u32 id, class Signature>
struct DeviceRequest;
template <u32 id, class Result, class... Arguments>
struct DeviceRequest<id, Result(Arguments...)> : Record<id, Result, u32, Arguments...> {
    Result operator()(u32 device, Arguments... arguments, Status& status) const;
};

// A request to the driver itself.
template <u32 id, class Signature>
struct DriverRequest;
template <u32 id, class Result, class... Arguments>
struct DriverRequest<id, Result(Arguments...)> : Record<id, Result, Arguments...> {
    Result operator()(Arguments... arguments, Status& status) const;
};
