// A session on a simulated smart camera, with or without a lighting controller.
#pragma once

#include <gtest/gtest.h>

#include "grabix/grabix.h"
#include "grabix/tools.h"
#include "simulator/control.h"

class SmartCameraTest : public testing::Test {
protected:
    static constexpr u32 withController = 0x6142, withoutController = 0x6132;
    static constexpr u32 continuous = 1, strobed = 2; // the modes of the light

    // Each test starts with the model that has a controller. A test that needs another one calls
    // open() again, which first closes this session.
    SmartCameraTest() { EXPECT_EQ(open(), 0); }
    ~SmartCameraTest() override { imgClose(session, 1); }

    i32 open(u32 typeCode = withController, u32 sensorType = 0)
    {
        imgClose(session, 1);
        simulator::reset();
        // The description always comes from the same model, and only the type code and sensor type
        // are replaced. Other differences between the models are therefore not simulated.
        simulator::BoardDescription board = simulator::describeModel(withController);
        board.info.typeCode = typeCode;
        board.info.sensorType = sensorType;
        board.cameras[0].framesPerSecond = 0;
        simulator::setBoards({board});
        return imgInterfaceOpen("boardIndex:0", &session);
    }

    template <class T = u32>
    T get(u32 attribute) const
    {
        T value{};
        EXPECT_EQ(imgGetAttribute(session, attribute, &value), 0) << std::hex << attribute;
        return value;
    }
    // Passes the value on in the type that the test gives it, so the literal must suit the
    // attribute. Use write() where a failure is expected, and set() where it isn't.
    i32 write(u32 attribute, auto value) const { return imgSetAttribute2(session, attribute, value); }
    void set(u32 attribute, auto value) const { EXPECT_EQ(write(attribute, value), 0) << std::hex << attribute; }

    // Stops recording requests, and returns the latest recorded request with this number.
    static std::optional<simulator::TracedRequest> takeRequest(u32 id)
    {
        // Later matches overwrite earlier ones, and the result is empty if there is none. The
        // whole trace is consumed, so requests with other numbers are lost as well.
        std::optional<simulator::TracedRequest> latest;
        for (const simulator::TracedRequest& request : simulator::takeTrace())
            if (request.id == id) latest = request;
        return latest;
    }

    // Holds the id from imgInterfaceOpen(), which these tests use directly, without
    // imgSessionOpen().
    u32 session = 0;
};
