// A session on a board of either generation, for tests that observe its trigger lines with the public functions.
#pragma once

#include <gtest/gtest.h>

#include <functional>
#include <map>

#include "grabix/grabix.h"
#include "simulator/control.h"
#include "tests/support/type_codes.h"

struct Line {
    u32 type, number;
};
constexpr Line external(u32 number)
{
    return {GRABIX_SIGNAL_EXTERNAL, number};
}
constexpr Line synlink(u32 number)
{
    return {GRABIX_SIGNAL_SYNLINK, number};
}

class LinesTest : public testing::Test {
protected:
    static constexpr u32 patience = 20000; // the time limit for expected events, in milliseconds

    ~LinesTest() override { imgClose(board, 1); }

    // Replaces the open board.
    void open(const simulator::BoardDescription& description)
    {
        imgClose(board, 1);
        simulator::reset();
        simulator::setBoards({description});
        simulator::setCamera({.framesPerSecond = 0});
        ASSERT_EQ(imgInterfaceOpen("boardIndex:0", &board), 0);
        ASSERT_EQ(imgSessionOpen(board, &session), 0);
        ASSERT_EQ(imgSessionSetROI(session, 0, 0, 16, 64), 0);
        ASSERT_EQ(imgSetAttribute2(session, IMG_ATTR_FRAMEWAIT_MSEC, patience), 0);
    }
    void open(u32 typeCode) { open(simulator::describeModel(typeCode)); }

    // Sets the level of a line from outside the board.
    static void set(Line line, bool high)
    {
        const LineKind kinds[] = {externalLine, synlinkLine, isoInputLine};
        simulator::setLine(kinds[line.type], line.number, high);
    }
    static void blink(Line line)
    {
        set(line, true);
        set(line, false);
    }

    bool isHigh(Line line) const
    {
        u32 level = 0;
        EXPECT_EQ(imgSessionTriggerRead2(session, line.type, line.number, GRABIX_ACTIVE_HIGH, &level), 0);
        return level != 0;
    }
    i32 waitFor(Line line, u32 condition, u32 milliseconds = patience) const
    {
        return imgSessionWaitSignal2(session, line.type, line.number, condition, milliseconds);
    }

    void snap() const
    {
        void* buffer = nullptr;
        EXPECT_EQ(imgSnap(session, &buffer), 0);
    }

    // Starts an acquisition that acquires a frame at each edge of the line.
    void acquireAtEdgesOf(Line line, u32 polarity = GRABIX_ACTIVE_HIGH) const
    {
        ASSERT_EQ(
            imgSessionTriggerConfigure2(session, line.type, line.number, polarity, patience, GRABIX_TRIGGER_BUFFER), 0);
        ASSERT_EQ(imgGrabSetup(session, 1), 0);
    }
    // Returns whether the acquisition of acquireAtEdgesOf() gets this number of frames, and no other frame within 20
    // ms.
    bool seesExactly(u32 edges) const
    {
        return (edges == 0 || imgSessionWaitBuffer(session, edges - 1, patience) == 0) &&
               imgSessionWaitBuffer(session, edges, 20) == GRABIX_ERROR_TIMEOUT;
    }

    // Returns the numbers of the requests that the library sends during the work.
    static std::vector<u32> requestsOf(const std::function<void()>& work)
    {
        simulator::startTrace();
        work();
        return idsOf(simulator::takeTrace());
    }
    static std::vector<u32> idsOf(const std::vector<simulator::TracedRequest>& trace)
    {
        std::vector<u32> ids;
        for (const simulator::TracedRequest& request : trace)
            if (request.status >= 0) ids.push_back(request.id);
        return ids;
    }

    // Lets each request that `take` sends fail in turn. After each failure, another call must succeed, and send the
    // same requests as the first time. If anything had stayed reserved, the library would choose another resource, and
    // the requests would differ.
    static void failEachRequest(const std::function<i32()>& take, const std::function<void()>& giveBack)
    {
        const auto takeAndGiveBack = [&] {
            simulator::startTrace();
            EXPECT_EQ(take(), 0);
            std::vector<std::pair<u32, std::vector<std::vector<std::byte>>>> asked;
            for (const simulator::TracedRequest& request : simulator::takeTrace())
                asked.emplace_back(request.id, request.records);
            giveBack();
            return asked;
        };
        const auto first = takeAndGiveBack();
        ASSERT_FALSE(first.empty());
        std::map<u32, u32> seen;
        for (const auto& [id, records] : first) {
            SCOPED_TRACE(testing::Message() << "request " << id << ", number " << ++seen[id]);
            simulator::failRequest(id, GRABIX_ERROR_BOARD_HEALTH, seen[id]);
            EXPECT_EQ(take(), GRABIX_ERROR_BOARD_HEALTH);
            EXPECT_TRUE(takeAndGiveBack() == first);
        }
    }

    u32 board = 0, session = 0;
};

class BothGenerations : public LinesTest, public testing::WithParamInterface<u32> {
protected:
    void SetUp() override { open(GetParam()); }

public:
    static std::string name(const testing::TestParamInfo<u32>& test)
    {
        return simulator::describeModel(test.param).info.name;
    }
};
