// An open interface whose camera a test describes through the functions for tools.
#pragma once

#include "grabix/camera_description.h"
#include "protocol/requests.h"
#include "tests/support/acquisition_test.h"

// The bytes that the camera got on its serial line.
inline std::string snapAndListen(u32 session, i32 expectedStatus = 0)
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

class CameraDescribed : public Acquisition {
protected:
    CameraDescribed() { goTo(GRABIX_STATE_OPEN); }

    void goTo(u32 state) const { EXPECT_EQ(grabixuChangeExecutionState(session, state), 0); }

    // For a function that should succeed. `ask` returns what it writes through its last argument.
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

    // From 0 to 1000, displayed as it is.
    u32 addNumeric(const char* name, i32 current) const
    {
        const u32 attribute = ask(grabixuCameraAttributeNumericCreate, name);
        tell(grabixuCameraAttributeNumericSetMultiplier, attribute, 1);
        tell(grabixuCameraAttributeNumericSetMax, attribute, 1000);
        tell(grabixuCameraAttributeNumericSetCurrent, attribute, current);
        return attribute;
    }
};
