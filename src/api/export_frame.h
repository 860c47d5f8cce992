// Exported functions do their work inside one of these functions, which return a status code. withUnit() also finds the
// board, and holds it during the work.
//
// No exception leaves an exported function. But if pthread_cancel() ends a thread during a wait, the stack is unwound
// through all of these functions, so none of them can be noexcept.
#pragma once

#include <exception>

#include "device/inventory/board_reference.h"
#include "runtime/process.h"

#define EXPORT extern "C" __attribute__((visibility("default")))

// For exported functions that use neither boards nor other objects that threads share. They also work in a forked
// process that has lost threads (see wereThreadsLostByFork()).
template <class Work>
i32 catchExceptions(Work work)
{
    const ExportCall call;
    try {
        return work();
    } catch (...) {
        if (!std::current_exception()) throw; // not a C++ exception: the thread is being cancelled
        return GRABIX_ERROR_OUT_OF_MEMORY;
    }
}

// For all other exported functions. Those that need a board call it through withUnit() or withDevice(). Fails in a
// forked process that has lost threads, because nothing there releases the locks that these threads held.
template <class Work>
i32 guarded(Work work)
{
    const AtWork atWork;
    return wereThreadsLostByFork() ? GRABIX_ERROR_CANNOT_PERFORM : catchExceptions(work);
}

// Finds the unit that has this interface id or session id, and calls `work` while its board is held. Returns the status
// that `work` has set, or `statusIfUnknown` if no open unit has this id.
//
// Compatibility: some functions pass a `statusIfUnknown` that doesn't fit this reason.
template <class Work>
i32 withUnit(u32 id, Work work, i32 statusIfUnknown = GRABIX_ERROR_INVALID_INTERFACE)
{
    return guarded([&] {
        const BoardReference reference = GrabixBoard::find(id);
        if (!reference) return statusIfUnknown;
        reference.unit().stopIfListEnded();
        Status status;
        work(reference.unit(), status);
        return convertStatus(status.code());
    });
}

// Identifies one opening of a port. If a port is closed and opened again, it can get the same id. So work that runs
// later uses an Opening instead of the id, and fails if the port was closed meanwhile.
struct Opening {
    explicit Opening(u32 id) : id(id), unit(GrabixBoard::watchUnit(id)) {}

    u32 id;
    std::weak_ptr<const GrabixAcqUnit> unit;
};

template <class Work>
i32 withUnit(const Opening& opening, Work work)
{
    return withUnit(opening.id, [&](GrabixAcqUnit& unit, Status& status) {
        if (opening.unit.lock().get() != &unit) return status.fail(GRABIX_ERROR_INVALID_INTERFACE);
        work(unit, status);
    });
}
