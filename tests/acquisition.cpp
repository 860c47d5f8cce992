// Acquisitions through the public functions: where images end up, which buffer a number names, and what is left when
// something fails.
#include <gtest/gtest.h>

#include <functional>
#include <future>

#include "grabix/grabix.h"
#include "grabix/graphical.h"
#include "grabix/tools.h"
#include "simulator/control.h"

using namespace std::chrono_literals;

namespace {

using Region = std::array<u32, 4>; // left, top, width, height
using Bytes = std::vector<u8>;
constexpr std::array regionAttributes = {IMG_ATTR_ROI_LEFT, IMG_ATTR_ROI_TOP, IMG_ATTR_ROI_WIDTH, IMG_ATTR_ROI_HEIGHT};
constexpr u8 untouched = 0xA5;

class Acquisition : public testing::Test {
protected:
    Acquisition()
    {
        simulator::reset();
        setCamera({.framesPerSecond = 0});
        open();
    }
    ~Acquisition() override { imgClose(board, 1); }

    void open()
    {
        EXPECT_EQ(imgInterfaceOpen("boardIndex:0", &board), 0);
        EXPECT_EQ(imgSessionOpen(board, &session), 0);
        image = region();
        for (std::size_t i = 0; i < whole.size(); ++i) set(regionAttributes[i], whole[i]);
    }
    static void setCamera(const simulator::CameraSettings& camera) { simulator::setCamera(camera); }

    u32 get(u32 attribute) const
    {
        u32 value = 0;
        EXPECT_EQ(imgGetAttribute(session, attribute, &value), 0) << std::hex << attribute;
        return value;
    }
    void set(u32 attribute, u32 value) const { EXPECT_EQ(imgSetAttribute2(session, attribute, value), 0); }

    u32 state() const
    {
        u32 state = 0;
        EXPECT_EQ(grabixuGetExecutionState(session, &state), 0);
        return state;
    }

    Region region() const
    {
        Region region;
        std::transform(regionAttributes.begin(), regionAttributes.end(), region.begin(),
                       [&](u32 id) { return get(id); });
        return region;
    }

    // What the camera shows of a part of the region.
    Bytes picture(const Region& part, u32 frame) const
    {
        const simulator::Picture picture(image[2], image[3]);
        Bytes pixels;
        for (u32 y = 0; y < part[3]; ++y)
            for (u32 x = 0; x < part[2]; ++x)
                pixels.push_back(picture.pixel(whole[0] + part[0] + x, whole[1] + part[1] + y, frame));
        return pixels;
    }

    u32 board = 0, session = 0;
    Region image{};
    static constexpr Region whole = {32, 64, 160, 100}, all = {0, 0, 160, 100};
};

// ---- Buffers -------------------------------------------------------------------------------------------------------

struct Layout {
    u32 xOffset, yOffset, rowPixels; // 0: as wide as the region

    u32 pitch(const Region& region) const { return rowPixels ? rowPixels : region[2]; }
    u32 size(const Region& region) const { return (yOffset + region[3]) * pitch(region) + xOffset; }

    // Takes the image out of a buffer and leaves the buffer as if nobody had written it.
    Bytes takeImage(void* buffer, const Region& region) const
    {
        Bytes image;
        for (u32 y = 0; y < region[3]; ++y) {
            u8* const row = static_cast<u8*>(buffer) + (yOffset + y) * pitch(region) + xOffset;
            image.insert(image.end(), row, row + region[2]);
        }
        for (u32 y = 0; y < region[3]; ++y)
            std::memset(static_cast<u8*>(buffer) + (yOffset + y) * pitch(region) + xOffset, untouched, region[2]);
        return image;
    }
};

class GuardedBuffer {
public:
    explicit GuardedBuffer(u32 size) : bytes_(size + 2 * guard, untouched) {}
    void* data() { return bytes_.data() + guard; }
    bool isUntouched() const
    {
        return std::all_of(bytes_.begin(), bytes_.end(), [](u8 byte) { return byte == untouched; });
    }

private:
    static constexpr u32 guard = 4096;
    Bytes bytes_;
};

} // namespace

TEST_F(Acquisition, EveryWayPutsTheImagesInTheirPlace)
{
    constexpr Region area = {40, 30, 80, 60}; // of the region
    const struct Way {
        const char* name;
        u32 images;
        const Region& region;
        u32 state; // afterwards
        std::function<i32(void** buffers, u32 rowPixels)> acquire;
    } ways[] = {
        {"snap", 1, all, GRABIX_STATE_STOPPED, [&](void** buffers, u32) { return imgSnap(session, buffers); }},
        {"area", 1, area, GRABIX_STATE_CAMERA_INITIALIZED,
         [&](void** buffers, u32 rowPixels) {
             return imgSnapArea(session, buffers, whole[1] + area[1], whole[0] + area[0], area[3], area[2], rowPixels);
         }},
        {"grab", 1, all, GRABIX_STATE_STOPPED,
         [&](void** buffers, u32) {
             EXPECT_EQ(imgGrabSetup(session, 1), 0);
             EXPECT_EQ(imgSessionWaitBuffer(session, 4, 1000), 0);
             EXPECT_EQ(imgSessionStopAcquisition(session), 0);
             return imgGrab(session, buffers, 0);
         }},
        {"ring", 3, all, GRABIX_STATE_STOPPED,
         [&](void** buffers, u32) {
             EXPECT_EQ(imgRingSetup(session, 3, buffers, 0, 1), 0);
             EXPECT_EQ(imgSessionWaitBuffer(session, 4, 1000), 0);
             return imgSessionStopAcquisition(session);
         }},
        {"sequence", 3, all, GRABIX_STATE_STOPPED,
         [&](void** buffers, u32) {
             const u32 skipCounts[3] = {};
             return imgSequenceSetup(session, 3, buffers, skipCounts, 1, 0);
         }},
    };
    const std::pair<const char*, std::function<void()>> beginnings[] = {
        {"initialized", [&] { EXPECT_EQ(imgInterfaceReset(session), 0); }},
        {"armed", [&] { EXPECT_EQ(imgGrabSetup(session, 0), 0); }},
        {"stopped",
         [&] {
             void* taken = nullptr;
             EXPECT_EQ(imgSnap(session, &taken), 0);
         }},
    };
    for (const Layout& layout : {Layout{0, 0, 0}, {8, 0, 0}, {0, 3, 0}, {16, 2, 400}}) {
        set(IMG_ATTR_XOFF_BUFFER, layout.xOffset);
        set(IMG_ATTR_YOFF_BUFFER, layout.yOffset);
        set(IMG_ATTR_ROWPIXELS, layout.rowPixels ? layout.rowPixels : 0xFFFFFFFF);
        for (const Way& way : ways)
            for (const auto& [beginning, begin] : beginnings)
                for (const bool own : {true, false}) {
                    SCOPED_TRACE(testing::Message() << way.name << " when " << beginning << ", own buffer: " << own
                                                    << ", offsets: " << layout.xOffset << ", " << layout.yOffset);
                    begin();
                    std::vector<GuardedBuffer> owned(way.images, GuardedBuffer(layout.size(way.region)));
                    std::array<void*, 3> buffers{};
                    for (u32 i = 0; own && i < way.images; ++i) buffers[i] = owned[i].data();
                    ASSERT_EQ(way.acquire(buffers.data(), layout.rowPixels), 0);

                    EXPECT_EQ(region(), whole);
                    EXPECT_EQ(state(), way.state);
                    const u32 last = way.state == GRABIX_STATE_STOPPED ? get(IMG_ATTR_LAST_VALID_FRAME) : 0;
                    for (u32 i = 0; i < way.images; ++i) {
                        const u32 frame = last - (last - i) % way.images;
                        EXPECT_TRUE(layout.takeImage(buffers[i], way.region) == picture(way.region, frame)) << i;
                        EXPECT_TRUE(!own || owned[i].isUntouched()) << i;
                    }
                }
    }
}

// ---- Requests to the kernel driver ---------------------------------------------------------------------------------

namespace {

constexpr u32 readNews = 48; // comes whenever the board has some

// Those that the driver carries out: it does nothing for a caller who has an error already.
std::vector<u32> requestsOf(const std::function<void()>& call)
{
    simulator::startTrace();
    call();
    std::vector<u32> ids;
    for (const simulator::TracedRequest& request : simulator::takeTrace())
        if (request.id != readNews && request.status >= 0) ids.push_back(request.id);
    return ids;
}

} // namespace

TEST_F(Acquisition, AsksTheDriverInOrder)
{
    imgClose(board, 1);
    setCamera({});
    void* buffer = nullptr;
    void* ring[3] = {};
    Bytes copy(image[2] * image[3]);
    u32 last;
    const struct {
        const char* name;
        std::function<void()> call;
        std::vector<u32> requests;
    } steps[] = {
        {"open",
         [&] { EXPECT_EQ(imgInterfaceOpen("boardIndex:0", &board), 0); },
         {1, 2, 3, 46, 6, 120, 120, 123, 123, 123, 17, 114, 124, 139, 138, 137}},
        {"session", [&] { EXPECT_EQ(imgSessionOpen(board, &session), 0); }, {}},
        {"read", [&] { get(IMG_ATTR_ROI_WIDTH); }, {83}},
        {"snap", [&] { EXPECT_EQ(imgSnap(session, &buffer), 0); }, {110, 15, 35, 136, 36, 38, 128, 39}},
        {"ring",
         [&] { EXPECT_EQ(imgRingSetup(session, 3, ring, 0, 1), 0); },
         {74, 136, 139, 75, 16, 110, 15, 35, 136, 36, 38}},
        {"wait", [&] { EXPECT_EQ(imgSessionWaitBuffer(session, 9, 1000), 0); }, {49, 51}},
        {"copy",
         [&] {
             EXPECT_EQ(imgSessionCopyBufferByNumber(session, GRABIX_LAST_BUFFER, copy.data(),
                                                    GRABIX_OVERWRITE_GET_NEWEST, nullptr, nullptr),
                       0);
         },
         {40, 41}},
        {"abort", [&] { EXPECT_EQ(imgSessionAbort(session, &last), 0); }, {128, 39, 45, 74, 136, 139, 75, 16}},
        {"close", [&] { EXPECT_EQ(imgClose(board, 1), 0); }, {125, 137, 138, 139, 18, 47, 14}},
    };
    for (const auto& step : steps) EXPECT_EQ(requestsOf(step.call), step.requests) << step.name;
}

// Whatever request fails, the caller learns it, nothing stays reserved, and everything works the next time.
TEST_F(Acquisition, LeavesNothingReservedWhenARequestFails)
{
    constexpr i32 planned = GRABIX_ERROR_BOARD_HEALTH;
    imgClose(board, 1);
    const auto live = [&]() -> i32 {
        i32 status = imgInterfaceOpen("serial:60260001", &board);
        if (status != 0) return status;
        imgSessionOpen(board, &session);
        imgSessionTriggerConfigure2(session, GRABIX_SIGNAL_EXTERNAL, 1, GRABIX_ACTIVE_HIGH, 1000, GRABIX_TRIGGER_END);
        void* buffer = nullptr;
        status = imgSnap(session, &buffer);
        const i32 closing = imgClose(board, 1);
        return status != 0 ? status : closing;
    };
    ASSERT_EQ(live(), 0);
    constexpr u32 connect = 112, disconnect = 1112; // the same request with another argument
    // Errors that may be nobody's concern: in what attributes start from, at the end of an acquisition, which no call
    // waits for, and in giving things back.
    const std::set<u32> quiet = {18, 39, 47, 83, connect, 120, 123, 125, 128};
    constexpr std::pair<u32, u32> pairs[] = {{2, 14},  {46, 47}, {17, 18}, {124, 125},
                                             {15, 16}, {35, 75}, {38, 39}, {connect, disconnect}};

    std::map<u32, u32> requests;
    for (const u32 id : requestsOf([&] { live(); })) ++requests[id];
    requests.erase(14); // else the driver would keep the board open for good
    for (const auto& [id, count] : requests)
        for (u32 nth = 1; nth <= count; ++nth) {
            SCOPED_TRACE(testing::Message() << "request " << id << ", the " << nth << ". time");
            simulator::failRequest(id, planned, nth);
            simulator::startTrace();
            const i32 status = live();
            EXPECT_TRUE(status == planned || (status == 0 && quiet.count(id))) << std::hex << status;
            std::map<u32, u32> done;
            u32 failed = 0, sameBefore = 0;
            for (const simulator::TracedRequest& request : simulator::takeTrace()) {
                if (request.status < 0) continue;
                const u32 kind = request.id == connect && !request.arguments[4] ? disconnect : request.id;
                if (request.id == id && ++sameBefore == nth)
                    failed = kind;
                else
                    ++done[kind];
            }
            for (const auto& [take, giveBack] : pairs)
                EXPECT_LE(done[take], done[giveBack] + (failed == giveBack)) << take << " and " << giveBack;
            ASSERT_EQ(live(), 0);
        }
}

// ---- Buffers by number and by index --------------------------------------------------------------------------------

namespace {

class Ring : public Acquisition {
protected:
    static constexpr u32 places = 4;

    // Acquires just so many buffers, each at an edge of a trigger line.
    void acquire(u32 count, u32 firstNumber = 0)
    {
        first = firstNumber;
        setCamera({.framesPerSecond = 0, .firstBuffer = first});
        EXPECT_EQ(imgSessionTriggerConfigure2(session, GRABIX_SIGNAL_EXTERNAL, 0, GRABIX_ACTIVE_HIGH, 1000,
                                              GRABIX_TRIGGER_BUFFER),
                  0);
        buffers = {};
        EXPECT_EQ(imgRingSetup(session, places, buffers.data(), 0, 1), 0);
        trigger(count);
        EXPECT_EQ(imgSessionWaitBuffer(session, number(count - 1), 1000), 0);
    }
    static void trigger(u32 count) { simulator::setLine(simulator::externalLine, 0, false, 2 * count); }

    u32 number(u32 buffer) const { return (first + buffer) & 0x0FFFFFFF; }

    u32 first = 0;
    std::array<void*, places> buffers{};
};

} // namespace

TEST_F(Ring, FindsBuffersByNumberAlsoWhereTheNumbersBeginAgain)
{
    constexpr u32 count = 13, none = 0xFFFFFFFF;
    const struct {
        u32 wanted, mode, found;
    } cases[] = {
        {12, GRABIX_OVERWRITE_FAIL, 12},
        {9, GRABIX_OVERWRITE_FAIL, 9},
        {8, GRABIX_OVERWRITE_FAIL, none},
        {8, GRABIX_OVERWRITE_GET_OLDEST, 9},
        {8, GRABIX_OVERWRITE_GET_SAME_SLOT, 12},
        {3, GRABIX_OVERWRITE_GET_SAME_SLOT, 11},
        {8, GRABIX_OVERWRITE_GET_NEWEST, 12},
        {8, 4, none},
        {GRABIX_LAST_BUFFER, GRABIX_OVERWRITE_FAIL, 12},
        {GRABIX_OLDEST_BUFFER, GRABIX_OVERWRITE_FAIL, 9},
        {GRABIX_NO_BUFFER, GRABIX_OVERWRITE_GET_NEWEST, none},
    };
    const Region area = {32, 64, 40, 20};
    for (const u32 firstNumber : {0u, 0x0FFFFFF8u}) {
        acquire(count, firstNumber);
        for (const bool acquiring : {true, false}) {
            EXPECT_EQ(acquiring ? 0 : imgSessionStopAcquisition(session), 0);
            for (const auto& c : cases) {
                SCOPED_TRACE(testing::Message() << c.wanted << ", mode " << c.mode << ", from " << first);
                const u32 wanted = c.wanted < count ? number(c.wanted) : c.wanted;
                Bytes copy(area[2] * area[3]);
                u32 copied = 0, index = 0;
                EXPECT_EQ(imgSessionCopyAreaByNumber(session, wanted, area[1], area[0], area[3], area[2], copy.data(),
                                                     area[2], c.mode, &copied, &index),
                          c.found == none ? GRABIX_ERROR_BUFFER_OVERWRITTEN : 0);
                EXPECT_EQ(copied, c.found == none ? GRABIX_NO_BUFFER : number(c.found));
                if (c.found == none) continue;
                EXPECT_EQ(index, c.found % places);
                EXPECT_TRUE(copy == picture(area, number(c.found)));
            }
            for (u32 index = 0; index < places; ++index) {
                Bytes copy(whole[2] * whole[3]);
                EXPECT_EQ(imgSessionCopyBuffer(session, index, copy.data(), 0), 0);
                EXPECT_TRUE(copy == picture(all, number(index == 0 ? 12 : 8 + index))) << index;
            }
            Bytes copy(whole[2] * whole[3]);
            EXPECT_EQ(imgSessionCopyBuffer(session, places, copy.data(), 0), GRABIX_ERROR_BUFFER_OVERWRITTEN);
        }
        u32 last;
        EXPECT_EQ(imgSessionAbort(session, &last), 0);
    }
}

TEST_F(Ring, HasNothingAtIndexesThatWereNeverFilled)
{
    acquire(2);
    Bytes copy(whole[2] * whole[3]);
    for (const i32 status : {GRABIX_ERROR_BUFFER_OVERWRITTEN, GRABIX_ERROR_BUFFER_OVERWRITTEN}) {
        EXPECT_EQ(imgSessionCopyBuffer(session, 1, copy.data(), 0), 0);
        EXPECT_EQ(imgSessionCopyBuffer(session, 2, copy.data(), 0), status);
        EXPECT_EQ(imgSessionStopAcquisition(session), 0);
    }
}

TEST_F(Ring, KeepsAnExaminedBufferUntilItIsReleased)
{
    acquire(6);
    u32 found;
    void* buffer;
    ASSERT_EQ(imgSessionExamineBuffer2(session, number(3), &found, &buffer), 0);
    EXPECT_EQ(found, number(3));
    EXPECT_EQ(buffer, buffers[3]);
    trigger(2); // one for the place before it, and one that is lost
    EXPECT_EQ(imgSessionWaitBuffer(session, number(7), 100), GRABIX_ERROR_TIMEOUT);
    EXPECT_TRUE(Layout().takeImage(buffer, all) == picture(all, 3));
    ASSERT_EQ(imgSessionReleaseBuffer(session), 0);
    trigger(1);
    EXPECT_EQ(imgSessionWaitBuffer(session, number(7), 1000), 0);
}

TEST_F(Ring, CopiesOnlyWhatLiesInTheRegion)
{
    acquire(1);
    const struct {
        Region wanted;
        u32 width, height; // copied
    } cases[] = {
        {{140, 90, 100, 100}, 20, 10}, {{100, 0, 0xFFFFFFF0, 1}, 60, 1},       {{0, 20, 1, 0xFFFFFFFF}, 1, 80},
        {{160, 0, 10, 10}, 0, 0},      {{0xFFFFFFFF, 0xFFFFFFFF, 2, 2}, 0, 0},
    };
    for (const auto& [wanted, width, height] : cases) {
        const Region copied = {wanted[0], wanted[1], width, height};
        const Layout layout = {0, 0, whole[2]};
        GuardedBuffer copy(layout.size(copied));
        EXPECT_EQ(imgSessionCopyArea(session, 0, wanted[1], wanted[0], wanted[3], wanted[2], copy.data(), 0, 0), 0);
        EXPECT_TRUE(layout.takeImage(copy.data(), copied) == picture(copied, 0)) << wanted[0] << ", " << wanted[1];
        EXPECT_TRUE(copy.isUntouched()) << wanted[0] << ", " << wanted[1];
    }
}

// ---- Lists made by hand --------------------------------------------------------------------------------------------

namespace {

class BufferList : public Acquisition {
protected:
    u32 frameSize() const { return whole[2] * whole[3]; }

    u32 makeList(const std::vector<u32>& commands)
    {
        u32 list = 0;
        EXPECT_EQ(imgCreateBufList(u32(commands.size()), &list), 0);
        EXPECT_EQ(imgSetBufferElement2(list, 0, GRABIX_ITEM_BUFFER_SIZE, frameSize()), 0);
        buffers.assign(commands.size(), GuardedBuffer(frameSize()));
        for (u32 i = 0; i < commands.size(); ++i) {
            EXPECT_EQ(imgSetBufferElement2(list, i, GRABIX_ITEM_ADDRESS, u64(buffers[i].data())), 0);
            EXPECT_EQ(imgSetBufferElement2(list, i, GRABIX_ITEM_COMMAND, commands[i]), 0);
        }
        return list;
    }

    std::vector<GuardedBuffer> buffers;
};

constexpr u32 next = GRABIX_COMMAND_NEXT, loop = GRABIX_COMMAND_LOOP, stop = GRABIX_COMMAND_STOP, unused = 16;

} // namespace

TEST_F(BufferList, RunsThroughTheElementsThatCount)
{
    const struct {
        std::vector<u32> commands, counted; // elements
    } cases[] = {
        {{next, stop}, {0, 1}},      {{next, stop, next}, {0, 1}},          {{unused, next, stop}, {1, 2}},
        {{stop, loop}, {0}},         {{next, next, loop, stop}, {0, 1, 2}}, {{next, unused, loop}, {0, 2}},
        {{unused, loop, next}, {1}},
    };
    for (const auto& [commands, counted] : cases) {
        SCOPED_TRACE(testing::PrintToString(commands));
        const u32 list = makeList(commands);
        ASSERT_EQ(imgSessionConfigure(session, list), 0);
        const bool loops = commands[counted.back()] == loop;
        ASSERT_EQ(imgSessionAcquire(session, loops, nullptr), 0);
        if (loops) {
            EXPECT_EQ(imgSessionWaitBuffer(session, 7, 1000), 0);
            EXPECT_EQ(imgSessionStopAcquisition(session), 0);
        } else {
            EXPECT_EQ(get(IMG_ATTR_LAST_VALID_FRAME), counted.size() - 1);
        }
        Bytes copy(frameSize());
        u32 number, index;
        EXPECT_EQ(imgSessionCopyBufferByNumber(session, GRABIX_LAST_BUFFER, copy.data(), 2, &number, &index), 0);
        EXPECT_EQ(index, counted[number % counted.size()]);
        for (u32 i = 0; i < commands.size(); ++i) {
            const bool filled = std::count(counted.begin(), counted.end(), i) != 0;
            EXPECT_EQ(buffers[i].isUntouched(), !filled) << i;
            Layout().takeImage(buffers[i].data(), all);
            EXPECT_TRUE(buffers[i].isUntouched()) << i;
        }
        EXPECT_EQ(imgDisposeBufList(list, 0), 0);
    }
}

TEST_F(BufferList, RefusesWhatTheBoardCannotUse)
{
    static const std::array<u8, 8> readOnly{};
    u32 list = makeList({next, stop});
    const u64 good = u64(buffers[1].data());
    const struct {
        u32 item;
        u64 bad;
        u64 good;
        i32 status;
    } cases[] = {
        {GRABIX_ITEM_ADDRESS, 0, good, GRABIX_ERROR_BUFFER_NOT_CONFIGURED},
        {GRABIX_ITEM_ADDRESS, u64(readOnly.data()) & ~u64{7}, good, GRABIX_ERROR_BUFFER_NOT_CONFIGURED},
        {GRABIX_ITEM_ADDRESS, ~u64{7}, good, GRABIX_ERROR_BUFFER_NOT_CONFIGURED},
        {GRABIX_ITEM_BUFFER_SIZE, frameSize() - 1, frameSize(), GRABIX_ERROR_BUFFER_TOO_SMALL},
        {GRABIX_ITEM_BUFFER_SIZE, 0, frameSize(), GRABIX_ERROR_BUFFER_TOO_SMALL},
        {GRABIX_ITEM_SKIP_COUNT, 0xFFFFFFFF, 0, GRABIX_ERROR_BAD_SKIP_COUNT},
        {GRABIX_ITEM_CHANNEL, 4, 0xFFFFFFFF, GRABIX_ERROR_INVALID_CHANNEL},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(imgSetBufferElement2(list, 1, c.item, c.bad), 0);
        EXPECT_EQ(imgSessionConfigure(session, list), c.status) << std::hex << c.item << " = " << c.bad;
        EXPECT_EQ(imgSetBufferElement2(list, 1, c.item, c.good), 0);
        EXPECT_EQ(imgSessionConfigure(session, list), 0) << std::hex << c.item;
    }
    // An image that would begin behind its buffer.
    EXPECT_EQ(imgInterfaceReset(session), 0);
    set(IMG_ATTR_XOFF_BUFFER, frameSize());
    EXPECT_EQ(imgSessionConfigure(session, list), GRABIX_ERROR_BUFFER_NOT_CONFIGURED);
    EXPECT_EQ(imgDisposeBufList(list, 0), 0);
    EXPECT_EQ(imgSessionConfigure(session, list), GRABIX_ERROR_INVALID_BUFFER_LIST);

    ASSERT_EQ(imgCreateBufList(0, &list), 0);
    EXPECT_EQ(imgSessionConfigure(session, list), GRABIX_ERROR_NO_BUFFERS);
    EXPECT_EQ(imgDisposeBufList(list, 0), 0);
}

TEST_F(BufferList, ChangesOnlyWhileNoImagesGoThere)
{
    const u32 list = makeList({next, loop});
    const struct {
        u32 element, item, value;
        i32 status, whileAcquiring, reading;
    } cases[] = {
        {1, GRABIX_ITEM_COMMAND, loop, 0, GRABIX_ERROR_ACQUISITION_IN_PROGRESS, 0},
        {9, GRABIX_ITEM_BUFFER_SIZE, frameSize(), 0, GRABIX_ERROR_ACQUISITION_IN_PROGRESS, 0},
        {2, GRABIX_ITEM_SIZE, 0, GRABIX_ERROR_BAD_BUFFER_INDEX, GRABIX_ERROR_ACQUISITION_IN_PROGRESS,
         GRABIX_ERROR_BAD_BUFFER_INDEX},
        {0, GRABIX_ITEM_ELEMENT_COUNT, 7, 0, 0, 0},
        {0, GRABIX_ITEM_ACTUAL_HEIGHT, 7, GRABIX_ERROR_ATTRIBUTE_NOT_SETTABLE, GRABIX_ERROR_ATTRIBUTE_NOT_SETTABLE, 0},
        {0, 0x3FF60802, 7, GRABIX_ERROR_BAD_BUFFER_ITEM, GRABIX_ERROR_BAD_BUFFER_ITEM, GRABIX_ERROR_BAD_BUFFER_ITEM},
    };
    for (const bool acquiring : {false, true})
        for (const auto& c : cases) {
            ASSERT_EQ(imgSessionConfigure(session, list), 0);
            EXPECT_EQ(acquiring ? imgSessionStartAcquisition(session) : 0, 0);
            u32 value = 0;
            EXPECT_EQ(imgGetBufferElement(list, c.element, c.item, &value), c.reading) << std::hex << c.item;
            EXPECT_EQ(imgSetBufferElement2(list, c.element, c.item, c.value), acquiring ? c.whileAcquiring : c.status)
                << std::hex << c.item << ", " << acquiring;
            EXPECT_EQ(imgSessionStopAcquisition(session), 0);
        }
    EXPECT_EQ(imgDisposeBufList(list, 0), 0);
}

TEST_F(BufferList, OfTheCallersServesASetup)
{
    const u32 list = makeList({unused, unused, unused}), skipCounts[4] = {};
    std::array<void*, 4> images = {buffers[0].data(), buffers[1].data()};
    u32 current = 0;
    ASSERT_EQ(imgRingSetup_dotNET(session, 2, images.data(), 0, 1, list), 0);
    EXPECT_EQ(imgGetAttribute(session, IMG_ATTR_CURRENT_BUFLIST, &current), 0);
    EXPECT_EQ(current, list);
    const auto sequence = [&](u32 count) {
        return imgSequenceSetup_dotNET(session, count, images.data(), skipCounts, 1, 0, list);
    };
    EXPECT_EQ(sequence(3), GRABIX_ERROR_ACQUISITION_IN_PROGRESS);
    ASSERT_EQ(imgSessionStopAcquisition(session), 0);
    EXPECT_EQ(sequence(4), GRABIX_ERROR_BAD_BUFFER_INDEX);
    EXPECT_EQ(sequence(3), 0);
    EXPECT_TRUE(Layout().takeImage(images[2], all) == picture(all, 2));
    EXPECT_EQ(imgDisposeBufList(list, 0), 0);
    EXPECT_EQ(sequence(3), GRABIX_ERROR_INVALID_BUFFER_LIST);
}

TEST_F(BufferList, CallsBackAtTheEndOrForEachBuffer)
{
    static std::atomic<u32> calls;
    static std::promise<std::pair<i32, u32>> enough;
    const auto count = [](u32, i32 status, u32 signal, void* data) -> u32 {
        EXPECT_EQ(data, nullptr);
        if (++calls < (signal == GRABIX_BUFFER_DONE ? 3 : 1)) return 1;
        enough.set_value({status, signal});
        return signal != GRABIX_BUFFER_DONE; // the end of an acquisition is told once all the same
    };
    for (const auto& [last, signal] : {std::pair(stop, GRABIX_ACQUISITION_DONE), {loop, GRABIX_BUFFER_DONE}}) {
        calls = 0;
        enough = {};
        const u32 list = makeList({next, last});
        ASSERT_EQ(imgSessionConfigure(session, list), 0);
        ASSERT_EQ(imgSessionAcquire(session, 1, count), 0);
        auto told = enough.get_future();
        ASSERT_EQ(told.wait_for(5s), std::future_status::ready);
        EXPECT_EQ(told.get(), std::pair(0, u32(signal)));
        EXPECT_EQ(imgSessionStopAcquisition(session), 0);
        EXPECT_EQ(imgDisposeBufList(list, 0), 0);
    }
}

// ---- When something goes wrong -------------------------------------------------------------------------------------

TEST_F(Acquisition, EndsWithTheErrorThatTheHardwareReports)
{
    const std::pair<simulator::CameraError, i32> errors[] = {
        {simulator::videoLost, GRABIX_ERROR_NO_VIDEO_SOURCE},
        {simulator::fifoOverflow, GRABIX_ERROR_FIFO_OVERFLOW},
        {simulator::deviceTooHot, GRABIX_ERROR_DEVICE_TOO_HOT},
        {simulator::cameraTooFast, GRABIX_ERROR_CAMERA_TOO_FAST},
        {simulator::abnormalLightingLoad, GRABIX_ERROR_LIGHTING_ABNORMAL_LOAD},
        {simulator::unhealthyBoard, GRABIX_ERROR_BOARD_HEALTH},
        {simulator::powerOvercurrent, GRABIX_ERROR_POCL_OVERCURRENT},
    };
    for (const auto& [error, status] : errors) {
        void* taken = nullptr;
        setCamera({.framesPerSecond = 0, .error = error});
        EXPECT_EQ(imgSnap(session, &taken), status);
        EXPECT_EQ(taken, nullptr);
        setCamera({.framesPerSecond = 0, .error = error, .errorFrame = 2});
        ASSERT_EQ(imgGrabSetup(session, 1), 0);
        EXPECT_EQ(imgSessionWaitSignal(session, GRABIX_ACQUISITION_DONE, 0, 1000), status);
        EXPECT_EQ(imgGrab(session, &taken, 0), status);
        setCamera({.framesPerSecond = 0});
        taken = nullptr;
        EXPECT_EQ(imgSnap(session, &taken), 0);
    }
}

TEST_F(Acquisition, GivesUpWhenNoImageComes)
{
    const auto expectNone = [&](i32 status) {
        void* taken = nullptr;
        EXPECT_EQ(imgSnap(session, &taken), status);
        EXPECT_EQ(imgSnapArea(session, &taken, 10, 10, 100, 100, 0), status);
        EXPECT_EQ(taken, nullptr);
        EXPECT_EQ(region(), whole);
    };
    setCamera({.silent = true});
    expectNone(GRABIX_ERROR_NO_VIDEO_SOURCE);
    setCamera({});
    // A trigger that never comes, with a time limit for each image.
    EXPECT_EQ(imgSessionTriggerConfigure(session, GRABIX_LINE_EXTERNAL_2, 0, 20, GRABIX_TRIGGER_START), 0);
    expectNone(GRABIX_ERROR_TIMEOUT);

    void* taken = nullptr;
    ASSERT_EQ(imgGrabSetup(session, 1), 0);
    EXPECT_EQ(imgGrab(session, &taken, 1), GRABIX_ERROR_TIMEOUT);
    const auto waitForFrame = [&] {
        EXPECT_EQ(imgSessionWaitSignal(session, GRABIX_FRAME_START, 0, 1), GRABIX_ERROR_TIMEOUT);
    };
    EXPECT_EQ(requestsOf(waitForFrame), (std::vector<u32>{72, 73}));
    taken = nullptr;
    EXPECT_EQ(imgSnap(session, &taken), GRABIX_ERROR_ACQUISITION_IN_PROGRESS);
    EXPECT_EQ(taken, nullptr);
    u32 last;
    EXPECT_EQ(imgSessionAbort(session, &last), 0);
    EXPECT_EQ(last, GRABIX_NO_BUFFER);
    EXPECT_EQ(imgSnap(session, &taken), 0);
}

TEST_F(Acquisition, RefusesSetupsAndGivesNoBuffersOut)
{
    constexpr u32 tooMany = 0xFFFFFFFF;
    std::array<void*, 3> buffers{};
    const u32 skipCounts[] = {0, 0xFFFFFFFF, 0};
    EXPECT_EQ(imgSequenceSetup(session, 3, buffers.data(), skipCounts, 1, 1), GRABIX_ERROR_BAD_SKIP_COUNT);
    EXPECT_EQ(imgSequenceSetup(session, 3, buffers.data(), nullptr, 1, 1), GRABIX_ERROR_NULL_POINTER);
    EXPECT_EQ(imgRingSetup(session, 3, nullptr, 0, 1), GRABIX_ERROR_NULL_POINTER);
    EXPECT_EQ(imgRingSetup(session, tooMany, buffers.data(), 0, 1), GRABIX_ERROR_TOO_MANY_LIST_BUFFERS);
    EXPECT_EQ(imgRingSetup(session, 0, buffers.data(), 0, 1), GRABIX_ERROR_NO_BUFFERS);
    ASSERT_EQ(imgGrabSetup(session, 1), 0);
    EXPECT_EQ(imgRingSetup(session, tooMany, buffers.data(), 0, 1), GRABIX_ERROR_ACQUISITION_IN_PROGRESS);
    EXPECT_EQ(buffers, (std::array<void*, 3>{}));
}

TEST_F(Acquisition, EndsAtATriggerAndStartsAgain)
{
    EXPECT_EQ(imgSessionTriggerConfigure(session, GRABIX_LINE_EXTERNAL_3, 0, 1000, GRABIX_TRIGGER_END), 0);
    set(IMG_ATTR_NUM_POST_TRIGGER_BUFFERS, 2);
    ASSERT_EQ(imgGrabSetup(session, 0), 0);
    for (int i = 0; i < 20; ++i) {
        ASSERT_EQ(imgSessionStartAcquisition(session), 0);
        ASSERT_EQ(imgSessionWaitBuffer(session, 3, 1000), 0);
        simulator::setLine(simulator::externalLine, 3, true, 3);
        ASSERT_EQ(imgSessionWaitSignal(session, GRABIX_ACQUISITION_DONE, 0, 5000), 0);
        EXPECT_GE(get(IMG_ATTR_LAST_VALID_FRAME), 5u);
    }
}

TEST_F(Acquisition, FreesABufferOnceAndOnlyItsOwn)
{
    const auto isFreed = [](void* buffer) { return imgDisposeBuffer(buffer) == GRABIX_ERROR_FOREIGN_BUFFER; };
    const auto create = [&] {
        void* buffer = nullptr;
        EXPECT_EQ(imgCreateBuffer(session, GRABIX_SYSTEM_MEMORY, 0, &buffer), 0);
        return buffer;
    };
    const auto snap = [&] {
        void* buffer = nullptr;
        EXPECT_EQ(imgSnap(session, &buffer), 0);
        return buffer;
    };
    const auto ring = [&] {
        void* buffers[2] = {};
        EXPECT_EQ(imgRingSetup(session, 2, buffers, 0, 1), 0);
        return buffers[1];
    };
    const auto close = [&](u32 freeResources) {
        EXPECT_EQ(imgClose(board, freeResources), 0);
        open();
    };
    u32 last, list = 0;
    const auto inList = [&] {
        void* const buffer = create();
        EXPECT_EQ(imgCreateBufList(1, &list), 0);
        EXPECT_EQ(imgSetBufferElement2(list, 0, GRABIX_ITEM_ADDRESS, u64(buffer)), 0);
        EXPECT_EQ(imgSetBufferElement2(list, 0, GRABIX_ITEM_COMMAND, stop), 0);
        EXPECT_EQ(imgSetBufferElement2(list, 0, GRABIX_ITEM_BUFFER_SIZE, whole[2] * whole[3]), 0);
        return buffer;
    };
    const auto configured = [&] {
        void* const buffer = inList();
        EXPECT_EQ(imgSessionConfigure(session, list), 0);
        return buffer;
    };
    const struct {
        const char* name;
        std::function<void*()> make;
        std::function<void()> end;
        bool freed;
    } cases[] = {
        {"created, closed with it", create, [&] { close(1); }, true},
        {"created, closed without", create, [&] { close(0); }, false},
        {"snapped, closed", snap, [&] { close(1); }, true},
        {"snapped, snapped again", snap, snap, false},
        {"ring, stopped", ring, [&] { imgSessionStopAcquisition(session); }, false},
        {"ring, aborted", ring, [&] { imgSessionAbort(session, &last); }, true},
        {"in a list, disposed of", inList, [&] { imgDisposeBufList(list, 0); }, false},
        {"in a list, disposed of with it", inList, [&] { imgDisposeBufList(list, 1); }, true},
        {"in a list that is in use, disposed of with it", configured, [&] { imgDisposeBufList(list, 1); }, false},
    };
    for (const auto& c : cases) {
        void* const buffer = c.make();
        c.end();
        EXPECT_EQ(isFreed(buffer), c.freed) << c.name;
        EXPECT_TRUE(isFreed(buffer)) << c.name;
    }
    Bytes foreign(10);
    EXPECT_TRUE(isFreed(foreign.data()));
}
