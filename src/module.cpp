// Start and stop of the library. Its process-wide objects are made on first use and never destroyed, since threads may
// run until the very end; only the open boards are closed.
#include "attributes/registry.h"
#include "device/board/board.h"

namespace {

struct Module {
    Module()
    {
        // Built now, so that the first board doesn't wait for them.
        boardAttributeRegistry();
        acqUnitAttributeRegistry();
    }
    ~Module() { GrabixBoard::closeAll(); }
} module;

} // namespace
