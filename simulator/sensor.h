// The sensor of a simulated smart camera: what its settings do to the picture and to the frame rate. With the settings
// that a session begins with it shows the chart as it is.
#pragma once

#include <chrono>
#include <optional>

#include "protocol/records.h"
#include "simulator/frame.h"

namespace simulator {

class Sensor {
public:
    // The type is that of the board's information; the settings come with the commit.
    Sensor(u32 type, const SorvikSensorSettings& settings);

    void change(const SorvikSensorSettings& changes);

    View view() const;
    std::chrono::nanoseconds period() const;
    const std::optional<Levels>& levels() const { return levels_; } // none while every grey stays as it is

private:
    void computeLevels();

    struct Kind;
    const Kind* kind_;
    SorvikSensorSettings settings_;
    std::optional<Levels> levels_;
};

} // namespace simulator
