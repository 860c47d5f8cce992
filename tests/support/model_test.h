// A single simulated board. The test chooses the model, and sets several attributes in one call.
#pragma once

#include <variant>

#include <gtest/gtest.h>

#include "grabix/grabix.h"
#include "grabix/tools.h"
#include "protocol/requests.h"
#include "simulator/control.h"
#include "tests/support/type_codes.h"

class ModelTest : public testing::Test {
protected:
    struct Setting {
        u32 id;
        // The literal chooses the type, and it must be the type of the attribute: 5000u is held as
        // u32, and 2.5 as double. A plain 5000 doesn't compile, because int converts to neither
        // without narrowing.
        std::variant<u32, double, GrabixRect> value;
    };
    using Settings = std::vector<Setting>;
    using Trace = std::vector<simulator::TracedRequest>;
    using Bytes = std::vector<u8>;

    ~ModelTest() override { imgClose(id, 1); }

    // Changes its own copy of the description, which must have at least one camera. The old
    // interface is closed before the reset removes its board.
    void plugIn(simulator::BoardDescription board)
    {
        imgClose(id, 1);
        simulator::reset();
        board.cameras[0].framesPerSecond = 0;
        simulator::setBoards({board});
    }
    // Returns the status instead of expecting success, so that a test can also check a refused
    // board after plugIn().
    i32 open() { return imgInterfaceOpen("boardIndex:0", &id); }

    // Sets the attributes in the state Open, as a camera file would.
    void open(const simulator::BoardDescription& board, const Settings& settings = {})
    {
        plugIn(board);
        ASSERT_EQ(open(), 0);
        // The settings must come between the two state changes. The wait time is set first, so
        // `settings` can replace it.
        ASSERT_EQ(grabixuChangeExecutionState(id, GRABIX_STATE_OPEN), 0);
        set({{IMG_ATTR_FRAMEWAIT_MSEC, 5000u}}); // images can be late on a busy computer
        set(settings);
        ASSERT_EQ(grabixuChangeExecutionState(id, GRABIX_STATE_CAMERA_INITIALIZED), 0);
    }
    void open(u32 typeCode, const Settings& settings = {}) { open(simulator::describeModel(typeCode), settings); }

    void set(const Settings& settings) const
    {
        for (const auto& [attribute, value] : settings) {
            // The lambda takes the held value by reference, so the address points into `settings`
            // and stays valid during the call. With a parameter by value, it would point to a copy
            // that is already gone.
            const void* const bytes = std::visit([](const auto& held) -> const void* { return &held; }, value);
            EXPECT_EQ(imgSetAttributeFromVoidPtr(id, attribute, bytes), 0) << std::hex << attribute;
        }
    }
    template <class T = u32>
    T get(u32 attribute) const
    {
        T value{};
        EXPECT_EQ(imgGetAttribute(id, attribute, &value), 0) << std::hex << attribute;
        return value;
    }

    // Brings the unit to the state Armed.
    i32 setUpRing() const
    {
        void* buffers[2] = {};
        return imgRingSetup(id, 2, buffers, 0, 0);
    }

    // Recording begins directly before the work, so requests from opening and setting up the board
    // stay out of the trace.
    template <class Work>
    static Trace traceOf(Work work)
    {
        simulator::startTrace();
        work();
        return simulator::takeTrace();
    }
    static simulator::TracedRequest lastOf(const Trace& trace, u32 request)
    {
        // Searches from the end, so if a request was sent several times, the final one counts.
        const auto found = std::find_if(trace.rbegin(), trace.rend(), [&](auto& sent) { return sent.id == request; });
        EXPECT_NE(found, trace.rend()) << "request " << request;
        // EXPECT_NE doesn't end the test, so a missing request must not be dereferenced here. The
        // caller gets an empty one instead.
        return found == trace.rend() ? simulator::TracedRequest{} : *found;
    }
    static Bytes bytesOf(const simulator::TracedRequest& request, std::size_t record = 0)
    {
        // at() throws if the request has no such record, which also covers the empty request from
        // lastOf(). The next line can therefore use the plain index.
        const auto* const bytes = reinterpret_cast<const u8*>(request.records.at(record).data());
        return {bytes, bytes + request.records[record].size()};
    }

    u32 id = 0;
};
