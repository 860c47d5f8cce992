// A trigger drive of the second generation. It creates a resource for the trigger line, and makes the signal the source
// of this resource.
#pragma once

#include "device/routing/trigger_lines.h"
#include "device/signals/signal_ids.h"
#include "device/signals/trigger_drives.h"

class GrabixBoardSecondGen;

class TriggerDriveSecondGen final : public TriggerDrive {
public:
    explicit TriggerDriveSecondGen(GrabixBoardSecondGen& board) : board_(board) {}
    std::unique_ptr<TriggerDrive> clone() const override;
    void set(u32 channel, u32 lineKind, u32 line, u32 source, bool high, Status& status) override;
    void stop(Status& status) override;

    // These boards have no signal that shows whether an acquisition is running. So for GRABIX_DRIVE_ACQUIRING, the line
    // gets a constant level, which the library inverts at each start and stop.
    void onAcquisitionStart() override { invertLevel(); }
    void onAcquisitionStop() override { invertLevel(); }

private:
    struct Route {
        ResourceSet resources;
        TriggerPinHandle line; // also in `resources`; kept to invert its polarity later
    };
    Route buildRoute(u32 lineKind, u32 line, const std::optional<KernelSource>& source, bool high, Status& status);
    ResourceHandle createSource(const KernelSource& source, ResourceSet& resources, Status& status);
    bool changePolarity(bool high);
    void invertLevel();

    GrabixBoardSecondGen& board_;
    Route route_; // reserved, or empty; after a failed stop(), only partly reserved
    // The driver refused to release an old route, and no new one has replaced it. So the line may still have its old
    // signal, although route_ is empty.
    bool mayBeDriven_ = false;
};
