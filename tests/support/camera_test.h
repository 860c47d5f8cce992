// An open interface for tests that describe its camera with the functions in camera_description.h.
#pragma once

#include "grabix/camera_description.h"
#include "protocol/requests.h"
#include "tests/support/acquisition_test.h"

// Snaps an image, and returns the bytes that the camera received on its serial line.
inline std::string snapAndGetSerialBytes(u32 session, i32 expectedStatus = 0)
{
    simulator::startTrace();
    void* buffer = nullptr;
    EXPECT_EQ(imgSnap(session, &buffer), expectedStatus);
    std::string bytes;
    for (const simulator::TracedRequest& request : simulator::takeTrace())
        if (request.id == kernelSerialWrite.id)
            for (const std::byte byte : request.records.at(0)) bytes += static_cast<char>(byte);
    return bytes;
}

class CameraDescriptionTest : public Acquisition {
protected:
    CameraDescriptionTest() { goTo(GRABIX_STATE_OPEN); }

    void goTo(u32 state) const { EXPECT_EQ(grabixuChangeExecutionState(session, state), 0); }

    // Both call a function that must succeed. `ask` returns the value that the function stores through its last
    // argument.
    template <class Function, class... Arguments>
    void tell(Function function, Arguments... arguments) const
    {
        EXPECT_EQ(function(session, arguments...), 0);
    }
    template <class Result = u32, class Function, class... Arguments>
    Result ask(Function function, Arguments... arguments) const
    {
        Result result{};
        tell(function, arguments..., &result);
        return result;
    }

    // Adds a numeric attribute from 0 to 1000, whose values are displayed unchanged.
    u32 addNumeric(const char* name, i32 current) const
    {
        const u32 attribute = ask(grabixuCameraAttributeNumericCreate, name);
        tell(grabixuCameraAttributeNumericSetMultiplier, attribute, 1);
        tell(grabixuCameraAttributeNumericSetMax, attribute, 1000);
        tell(grabixuCameraAttributeNumericSetCurrent, attribute, current);
        return attribute;
    }
};
