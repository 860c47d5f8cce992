// The table of requests: the function of the simulated driver that carries out each request. The functions receive
// their arguments with the types that protocol/requests.h declares.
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

    // Adds a request to the driver itself. `work` is the function that carries it out. It gets the arguments of the
    // request, followed by the status if it accepts one. If it returns nothing, the result of the request is 0.
    template <u32 id, class Result, class... Arguments, class Work>
    void driver(const DriverRequest<id, Result(Arguments...)>&, Work work)
    {
        add<DriverRequest<id, Result(Arguments...)>>(
            [work](Status& status, auto... arguments) { return answer<Result>(status, work, arguments...); });
    }

    // Adds a request whose work gets the board's handle as its first argument.
    template <u32 id, class Result, class... Arguments, class Work>
    void device(const DeviceRequest<id, Result(Arguments...)>&, Work work)
    {
        add<DeviceRequest<id, Result(Arguments...)>>([work](Status& status, u32 device, auto... arguments) {
            return answer<Result>(status, work, device, arguments...);
        });
    }

    // Adds a request whose work gets the board itself. The board is locked, and its pulses are up to date.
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

    // Both add a request whose first argument is the number of a channel or of a serial port. The work gets the Channel
    // or SerialPort instead of the number.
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

    static constexpr u32 requestNumbers = 149; // one more than the highest request number
    std::array<RequestHandler, requestNumbers> rows_;
};

void addDriverRequests(RequestTable& table);
void addBoardRequests(RequestTable& table);
void addAcquisitionRequests(RequestTable& table);
void addSignalRequests(RequestTable& table);

} // namespace simulator
