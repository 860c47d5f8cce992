// Which piece of the driver carries out which request. Each gets its arguments with the types that protocol/requests.h
// gives them.
#pragma once

#include <algorithm>
#include <array>
#include <functional>

#include "protocol/requests.h"
#include "simulator/driver.h"
#include "simulator/trace.h"

namespace simulator {

struct RequestHandler {
    u32 size = 0;
    std::function<void(void* record, Status& status)> work;
    TracedRequest (*trace)(const void* record, i32 status) = nullptr;
};

class RequestTable {
public:
    const RequestHandler* find(u32 id) const { return id < rows_.size() && rows_[id].work ? &rows_[id] : nullptr; }

    // The work of a request: a function or an operation. It may take the status behind the arguments, and may return
    // nothing, which answers 0.
    template <u32 id, class Result, class... Arguments, class Work>
    void driver(const DriverRequest<id, Result(Arguments...)>&, Work work)
    {
        add<DriverRequest<id, Result(Arguments...)>>(
            [work](Status& status, auto... arguments) { return answer<Result>(status, work, arguments...); });
    }

    // With the board's handle as its first argument.
    template <u32 id, class Result, class... Arguments, class Work>
    void device(const DeviceRequest<id, Result(Arguments...)>&, Work work)
    {
        add<DeviceRequest<id, Result(Arguments...)>>([work](Status& status, u32 device, auto... arguments) {
            return answer<Result>(status, work, device, arguments...);
        });
    }

    // With the board locked, and its lines as they are by now.
    template <u32 id, class Result, class... Arguments, class Work>
    void board(const DeviceRequest<id, Result(Arguments...)>& request, Work work)
    {
        device(request, [work](u32 device, Arguments... arguments, Status& status) -> Result {
            const std::shared_ptr<Board> board = Driver::get().find(device, status);
            if (!board) return 0;
            const std::lock_guard lock(board->lock);
            board->pulses.catchUp();
            return answer<Result>(status, work, *board, arguments...);
        });
    }

    // The first argument is the number of a channel or of a serial port.
    template <class Request, class Work>
    void channel(const Request& request, Work work)
    {
        part<&Board::channels>(request, work);
    }
    template <class Request, class Work>
    void port(const Request& request, Work work)
    {
        part<&Board::ports>(request, work);
    }

private:
    template <auto parts, u32 id, class Result, class... Arguments, class Work>
    void part(const DeviceRequest<id, Result(u32, Arguments...)>& request, Work work)
    {
        board(request, [work](Board& board, u32 number, Arguments... arguments, Status& status) -> Result {
            if (number < std::min<std::size_t>((board.*parts).size(), board.description.info.units))
                return answer<Result>(status, work, (board.*parts)[number], arguments...);
            status.fail(GRABIX_ERROR_NO_SUCH_PORT);
            return 0;
        });
    }

    template <class Result, class Work, class... Arguments>
    static Result answer(Status& status, const Work& work, Arguments&&... arguments)
    {
        const auto call = [&] {
            if constexpr (std::is_invocable_v<const Work&, Arguments..., Status&>)
                return std::invoke(work, arguments..., status);
            else
                return std::invoke(work, arguments...);
        };
        if constexpr (std::is_void_v<decltype(call())>) {
            call();
            return 0;
        } else {
            return static_cast<Result>(call());
        }
    }

    template <class Request, class Work>
    void add(Work work)
    {
        const auto handle = [work](void* record, Status& status) {
            const typename Request::Result result =
                std::apply([&](auto... arguments) { return work(status, arguments...); }, Request::unpack(record));
            std::memcpy(static_cast<std::byte*>(record) + Request::resultOffset, &result, sizeof result);
        };
        static_assert(Request::id < requestNumbers);
        rows_[Request::id] = {Request::size, handle, Tracer::trace<Request>};
    }

    static constexpr u32 requestNumbers = 149; // one more than the highest
    std::array<RequestHandler, requestNumbers> rows_;
};

void addDriverRequests(RequestTable& table);
void addBoardRequests(RequestTable& table);
void addAcquisitionRequests(RequestTable& table);
void addSignalRequests(RequestTable& table);

} // namespace simulator
