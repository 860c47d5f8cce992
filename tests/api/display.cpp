// Drawing images. The tests start an X server, and read the pixels back from it.
#include <gtest/gtest.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <atomic>
#include <future>
#include <random>
#include <thread>

#include "grabix/grabix.h"
#include "tests/support/virtual_screen.h"

namespace {

// The id travels as the pointer's value. Taking 64 bits lets a test pass a handle that doesn't fit
// into an X id.
void* handleOf(u64 id)
{
    return reinterpret_cast<void*>(id);
}

// The first four fields select a rectangle within the source buffer, while x and y place it on the
// canvas and may lie outside it.
struct Plot {
    u32 left, top, width, height;
    i32 x, y;
    u32 flags;

    // Flags without a color format, such as 0 or a lone GRABIX_PLOT_BOTTOM_UP, mean one grey byte
    // per pixel.
    u32 bytesPerPixel() const { return flags & GRABIX_PLOT_COLOR_32 ? 4 : flags & GRABIX_PLOT_COLOR_24 ? 3 : 1; }

    // Returns random pixels, in a buffer that is no larger than necessary.
    std::vector<u8> makeBuffer() const
    {
        // The rectangle touches the right and bottom edges of the buffer, so its last pixel is
        // also the last of the buffer.
        std::vector<u8> buffer((left + width) * (top + height) * bytesPerPixel());
        std::minstd_rand noise(flags + 1);
        for (u8& byte : buffer) byte = static_cast<u8>(noise() >> 8);
        return buffer;
    }

    i32 draw(decltype(imgPlot2) plot, u32 id, const std::vector<u8>& buffer) const
    {
        return plot(handleOf(id), buffer.data(), left, top, width, height, x, y, flags);
    }

    // Pixels that the plot doesn't cover stay 0, so the drawable must be black before drawing.
    std::vector<u32> expected(const std::vector<u8>& buffer, u32 canvasWidth, u32 canvasHeight) const
    {
        std::vector<u32> pixels(canvasWidth * canvasHeight);
        for (i64 row = 0; row < height; ++row)
            for (i64 column = 0; column < width; ++column) {
                // The sums need 64 bits, since y may be INT32_MAX. Bottom-up swaps the rows before
                // clipping: with height 40 and y = -20, row 0 lands on 19 and row 20 on -1, which
                // is skipped.
                const i64 toX = x + column, toY = y + (flags & GRABIX_PLOT_BOTTOM_UP ? height - 1 - row : row);
                if (toX < 0 || toX >= canvasWidth || toY < 0 || toY >= canvasHeight) continue;
                // A source row is left + width pixels long. With left 1, top 2, width 51 and 3
                // bytes per pixel, the first pixel starts at byte (2 * 52 + 1) * 3 = 315. Blue
                // comes first in memory, and a fourth byte is ignored.
                const u8* const p = &buffer[((top + row) * (left + width) + left + column) * bytesPerPixel()];
                pixels[toY * canvasWidth + toX] = bytesPerPixel() == 1 ? *p * 0x010101 : p[0] | p[1] << 8 | p[2] << 16;
            }
        return pixels;
    }
};

constexpr i32 badHandle = GRABIX_ERROR_BAD_WINDOW_HANDLE;

} // namespace

TEST(Display, DrawsEveryPixelAtItsPlace)
{
    constexpr u32 width = 640, height = 300;
    const Plot plots[] = {
        {0, 0, 637, 290, 2, 5, GRABIX_PLOT_GREY}, // drawn in several bands, with an odd row length
        {3, 7, 50, 40, -10, -20, 64 | GRABIX_PLOT_BOTTOM_UP},
        {1, 2, 51, 40, 600, 280, GRABIX_PLOT_COLOR_24},
        {1, 2, 700, 400, -9, -11, GRABIX_PLOT_COLOR_24 | GRABIX_PLOT_BOTTOM_UP},
        {5, 0, 1, 1, 639, 299, GRABIX_PLOT_COLOR_32},
        {0, 0, 20, 20, 0x10000, 0, GRABIX_PLOT_COLOR_32}, // the X protocol transmits only the low 16 bits of x
        {0, 0, 20, 20, INT32_MIN, INT32_MAX, GRABIX_PLOT_GREY},
        {4, 4, 20, 0, 0, 0, GRABIX_PLOT_BOTTOM_UP},
    };
    VirtualScreen screen;
    for (const Plot& plot : plots) {
        SCOPED_TRACE(&plot - plots);
        const std::vector<u8> buffer = plot.makeBuffer();
        // Each plot gets new drawables, because the expected image assumes that nothing was drawn
        // before.
        const std::pair<decltype(&imgPlot2), u32> targets[] = {{imgPlot2, screen.createWindow(width, height)},
                                                               {imgPlotDC2, screen.createPixmap(width, height)},
                                                               {imgPlotDC2, screen.createPixmap(width, height, 32)}};
        for (const auto& [function, id] : targets) {
            // Plots that are clipped away completely, or have no rows, must succeed too.
            EXPECT_EQ(plot.draw(function, id, buffer), 0);
            EXPECT_TRUE(screen.readPixels(id, width, height) == plot.expected(buffer, width, height));
        }
    }
}

TEST(Display, ReportsWhyItCannotDraw)
{
    VirtualScreen screen;
    const u32 window = screen.createWindow(8, 8), gone = screen.createWindow(8, 8), pixel = 0;
    screen.destroyWindow(gone);
    // Rows with several errors fix the order of the checks: a null handle comes before a null
    // buffer, and that before bad flags. For the destroyed window with flags 128, imgPlot2 reports
    // the handle but imgPlotDC2 the flags. Adding 2^32 keeps the low half of a valid id, so a
    // truncated handle would wrongly succeed.
    const struct {
        u64 id;
        const void* buffer;
        u32 flags;
        i32 asWindow, asDrawable;
    } cases[] = {
        {window, &pixel, 8, 0, 0},
        {0, nullptr, 6, badHandle, badHandle},
        {window, nullptr, 6, GRABIX_ERROR_BUFFER_NOT_CONFIGURED, GRABIX_ERROR_BUFFER_NOT_CONFIGURED},
        {window, &pixel, 6, GRABIX_ERROR_BAD_DISPLAY_TYPE, GRABIX_ERROR_BAD_DISPLAY_TYPE},
        {gone, &pixel, 128, badHandle, GRABIX_ERROR_BAD_DISPLAY_TYPE},
        {gone, &pixel, 0, badHandle, badHandle},
        {window + (u64{1} << 32), &pixel, 0, badHandle, badHandle},
        {screen.createPixmap(8, 8), &pixel, 0, badHandle, 0},
        {screen.createPixmap(8, 8, 8), &pixel, 0, badHandle, GRABIX_ERROR_BAD_DISPLAY_TYPE},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(&c - cases);
        EXPECT_EQ(imgPlot2(handleOf(c.id), c.buffer, 0, 0, 1, 1, 0, 0, c.flags), c.asWindow);
        EXPECT_EQ(imgPlotDC2(handleOf(c.id), c.buffer, 0, 0, 1, 1, 0, 0, c.flags), c.asDrawable);
    }
    // This must follow the loop, which needs the display. The window still exists, so the error
    // shows that earlier successful calls don't replace the variable.
    unsetenv("DISPLAY");
    EXPECT_EQ(imgPlot2(handleOf(window), &pixel, 0, 0, 1, 1, 0, 0, 0), badHandle);
}

TEST(Display, FailsAtOnceInAProcessForkedWhileAThreadConnects)
{
    // This server accepts connections but never answers. The system chooses a free port for it.
    const int server = socket(AF_INET, SOCK_STREAM, 0);
    sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
    socklen_t size = sizeof address;
    ASSERT_EQ(listen(server, 1), 0);
    ASSERT_EQ(getsockname(server, reinterpret_cast<sockaddr*>(&address), &size), 0);
    // Display N listens on TCP port 6000 + N, so port 41234 becomes display 35234.
    setenv("DISPLAY", ("127.0.0.1:" + std::to_string(ntohs(address.sin_port) - 6000)).c_str(), 1);

    // The handle is not null, so the call gets as far as connecting. The terminating zero of the
    // string serves as the single grey pixel.
    const auto draw = [] { return imgPlot2(handleOf(1), "", 0, 0, 1, 1, 0, 0, 0); };
    auto drawing = std::async(std::launch::async, draw);
    // Once this returns, the thread has connected and waits for an answer. A fork now copies locks
    // in their current state, but not the thread that would release them.
    const int connection = accept(server, nullptr, nullptr);
    const auto asChild = [&] {
        // If drawing blocks in the child, the alarm kills it, and the test fails instead of
        // hanging.
        alarm(60);
        unsetenv("DISPLAY");
        _exit(draw() == badHandle ? 0 : 1);
    };
    EXPECT_EXIT(asChild(), testing::ExitedWithCode(0), "");
    // Closing both sockets ends the thread's wait. This must happen before get(), which waits for
    // the thread.
    close(connection);
    close(server);
    EXPECT_EQ(drawing.get(), badHandle);
}

TEST(Display, LetsThreadsDrawConcurrentlyAndSurvivesTheEndOfTheServer)
{
    VirtualScreen screen;
    // After this test, another one may start a server with the same display number. These pixmaps use up ids, so that
    // the window gets an id that doesn't exist on the other server.
    for (int i = 0; i < 100; ++i) screen.createPixmap(1, 1);
    const Plot plot = {0, 0, 640, 480, 0, 0, GRABIX_PLOT_COLOR_32};
    const std::vector<u8> buffer = plot.makeBuffer();
    const u32 window = screen.createWindow(plot.width, plot.height);
    std::atomic<bool> stopping = false;
    std::atomic<u32> drawn = 0, ended = 0;
    // The threads use the variables above by reference. Being declared last, they are joined
    // before those are destroyed.
    std::vector<std::jthread> threads;
    for (int i = 0; i < 4; ++i)
        threads.emplace_back([&] {
            i32 status;
            while ((status = plot.draw(imgPlot2, window, buffer)) == 0) ++drawn;
            EXPECT_EQ(status, badHandle);
            // Drawing may fail only after the test has announced the end of the server.
            EXPECT_TRUE(stopping);
            ++ended;
        });
    while (drawn < 20 && ended == 0) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    // The flag must be set before the server stops, or a thread could see the failure while it is
    // still false.
    stopping = true;
    screen.stop();
}
