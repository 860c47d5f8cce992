// A drive of the second generation: a trigger-line resource with the signal as its source.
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

    // No signal of the board tells of an acquisition: a constant level is turned over in its place.
    void onAcquisitionStart() override { turnOver(); }
    void onAcquisitionStop() override { turnOver(); }

private:
    struct Route {
        ResourceSet resources;
        TriggerPinHandle line; // the driven one
    };
    Route buildRoute(u32 lineKind, u32 line, const std::optional<KernelSource>& source, bool high, Status& status);
    ResourceHandle createSource(const KernelSource& source, ResourceSet& resources, Status& status);
    bool invertTo(bool high);
    void turnOver();

    GrabixBoardSecondGen& board_;
    Route route_; // reserved, or empty
};
