// A session on one of the default simulated boards, for benchmarks.
#pragma once

#include <cstdio>
#include <cstdlib>

#include "grabix/grabix.h"
#include "grabix/tools.h"
#include "simulator/control.h"

inline constexpr double fullSpeed = 0;

class Camera {
public:
    explicit Camera(double framesPerSecond, u32 boardIndex = 0)
    {
        simulator::reset();
        simulator::CameraSettings settings;
        settings.framesPerSecond = framesPerSecond;
        simulator::setCamera(settings, boardIndex);
        char name[32];
        std::snprintf(name, sizeof name, "boardIndex:%x", boardIndex);
        check(imgInterfaceOpen(name, &board_));
        check(imgSessionOpen(board_, &session));
    }
    ~Camera() { check(imgClose(board_, 1)); }
    Camera(const Camera&) = delete;

    static void check(i32 status)
    {
        if (status != 0) std::abort();
    }

    u32 get(u32 attribute) const
    {
        u32 value = 0;
        check(imgGetAttribute(session, attribute, &value));
        return value;
    }

    // Sets the size of the camera's image, as a camera file would.
    void setImageSize(u32 width, u32 height)
    {
        const GrabixRect image = {0, width, 0, height, width, height};
        check(grabixuChangeExecutionState(session, GRABIX_STATE_OPEN));
        for (const u32 id : {IMG_ATTR_MAX_IMAGE_RECT, IMG_ATTR_TAP_0_VALID_RECT, IMG_ATTR_ACQWINDOW_RECT})
            check(imgSetAttribute2(session, id, &image));
        check(grabixuChangeExecutionState(session, GRABIX_STATE_CAMERA_INITIALIZED));
    }

    u32 session = 0;

private:
    u32 board_ = 0;
};
