// The driver's entry point. The library calls GRABIXDisp once, and gets the object that executes its requests.
#include <exception>

#include "simulator/control.h"
#include "simulator/memory.h"
#include "simulator/plans.h"
#include "simulator/request_table.h"

namespace simulator {

namespace {

class Dispatcher final : public KernelDispatcher {
public:
    explicit Dispatcher(const KernelHost& host)
    {
        setHost(host);
        addDriverRequests(table_);
        addBoardRequests(table_);
        addAcquisitionRequests(table_);
        addSignalRequests(table_);
    }

    void call(void* record, u32 size, u32, i32* status) override
    {
        Status result;
        result.replace(*status);
        try {
            carryOut(record, size, result);
        } catch (const std::exception&) {
            result.fail(GRABIX_ERROR_OUT_OF_MEMORY);
        }
        *status = result.code();
    }

private:
    void carryOut(void* record, u32 size, Status& status) const
    {
        u32 id;
        std::memcpy(&id, record, sizeof id);
        const RequestHandler* const handler = table_.find(id);
        if (!handler || size < handler->size) return status.fail(GRABIX_ERROR_CANNOT_PERFORM);
        if (Plans::get().isTracing()) Plans::get().trace(handler->trace(record, status.code()));
        if (status.failed()) return;
        if (const i32 planned = Plans::get().takePlannedError(id)) return status.fail(planned);
        handler->work(record, status);
    }

    RequestTable table_;
};

} // namespace

} // namespace simulator

extern "C" SIMULATOR_API KernelDispatcher* GRABIXDisp(const KernelHost& host)
{
    static simulator::Dispatcher& dispatcher = *new simulator::Dispatcher(host);
    return &dispatcher;
}
